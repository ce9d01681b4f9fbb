#pragma once

#include "framework/value.h"

#include <string>

class QScreen;

/// The colour profile of the display, for which previews are rendered. Every thread may ask for it,
/// only that of the user interface may change it.
namespace IccProfile {

/// Asks the system; call it when the window shows up on another screen.
void UpdateCurrentIccProfilePath(const QScreen *screen = nullptr);
/// An unreadable profile counts as none.
void setCurrentIccProfilePath(const std::string &path);
/// Empty when there is none.
std::string currentIccProfilePath();

/// Makes the rendering of these parameters fit for the display.
void setDisplayIccProfileKeys(Juv::Dictionary &parameters);

} // namespace IccProfile

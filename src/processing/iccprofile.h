#pragma once

#include "framework/value.h"

#include <string>

class QScreen;

/// The colour profile of the display, for which previews are rendered. Every thread may read it,
/// only the interface's thread may change it.
namespace IccProfile {

/// Gets it from the system; call it when the window shows up on another screen.
void UpdateCurrentIccProfilePath(const QScreen *screen = nullptr);
/// An unreadable profile counts as none.
void setCurrentIccProfilePath(const std::string &path);
/// Empty when there is none.
std::string currentIccProfilePath();

/// Makes these parameters render in the display's colours.
void setDisplayIccProfileKeys(Juv::Dictionary &parameters);

} // namespace IccProfile

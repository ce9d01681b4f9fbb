#pragma once

#include <QtGui/qwindowdefs.h>

class QWindow;

/// Shows the window before those of other programs, and gives it the keyboard. Only for what the
/// user has just asked for.
void bringToFront(QWindow &window);
/// Asks the desktop for a dark title bar; does nothing where there is no way to ask.
void preferDarkTitleBar(WId window);
/// Whether something blends the windows of the X server with what is below them.
bool hasX11Compositor();

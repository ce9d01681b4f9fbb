#pragma once

#include <QtGui/qwindowdefs.h>

/// Asks the desktop for a dark title bar; does nothing where there is no way to ask.
void preferDarkTitleBar(WId window);

#pragma once

class QPoint;
class QRect;
class QScreen;
class QWidget;

namespace JUV_NAMESPACE {

/// What a window has of a screen beside its frame.
QRect roomOn(const QScreen &screen);
/// Centres a window on its parent, or on its screen without one, as far as the screen has room.
void moveWindowToParentCenter(QWidget *window, const QWidget *parent);
/// Asks the desktop for a dark title bar.
void WinSwitchToDarkTheme(const QWidget &widget);
/// While off, the user can't close the window by its frame.
void enableWindowCloseButton(QWidget *window, bool enable);

void setWidgetFullTransparency(QWidget *widget);
/// Evaluates the style sheet anew, after a property changed that its rules ask for.
void reapplyWidgetQss(QWidget &widget);

/// Makes the widget under the cursor notice it, after something above it went away.
void flickHoverEvent(QWidget *widget);
/// Sends the widget a mouse move at a global position.
void synthesizeMouseEvent(QWidget *widget, const QPoint &globalPosition);

/// Dots per inch of the screen in units of 96.
double systemScalingFactor();

} // namespace JUV_NAMESPACE

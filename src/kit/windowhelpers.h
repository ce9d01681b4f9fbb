#pragma once

class QPoint;
class QRect;
class QScreen;
class QWidget;

namespace JUV_NAMESPACE {

/// The area of a screen that a window can fill, without its frame.
QRect roomOn(const QScreen &screen);
/// Centres a window on its parent, or on its screen without one, as far as the screen has room.
void moveWindowToParentCenter(QWidget *window, const QWidget *parent);
/// Asks the desktop for a dark title bar.
void WinSwitchToDarkTheme(const QWidget &widget);
/// While off, the user can't close the window by its frame.
void enableWindowCloseButton(QWidget *window, bool enable);

void setWidgetFullTransparency(QWidget *widget);
/// Applies the style sheet again, after a change of a property that its rules use.
void reapplyWidgetQss(QWidget &widget);

/// Makes the widget under the cursor notice it, after something above it has disappeared.
void flickHoverEvent(QWidget *widget);
/// Sends the widget a mouse move at a global position.
void synthesizeMouseEvent(QWidget *widget, const QPoint &globalPosition);

/// Dots per inch of the screen, divided by 96.
double systemScalingFactor();

} // namespace JUV_NAMESPACE

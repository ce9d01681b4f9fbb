#pragma once

class QWidget;

/// Makes clicks on the controls in this widget leave the keyboard focus where it is.
///
/// People look at the picture or the thumbnails again as soon as they have set something, and
/// expect the keys there. Only two kinds of controls in the window keep the keyboard: fields, to be
/// typed in, and the sliders of the correction panels, to be nudged by the arrow keys. Tab leads to
/// all.
void leaveKeyboardOnClick(QWidget &controls);

/// Whether a field has the keyboard, which nothing should take away by itself.
bool isTyping();

#pragma once

class QPainterPath;
class QWidget;

/// Takes frame and shadow from a pop-up, so that it can have a shape of its own.
void makeFramelessPopup(QWidget &popup);
/// Cuts a pop-up to its outline, for desktops that can't blend it with what is below.
void cutPopup(QWidget &popup, const QPainterPath &outline);

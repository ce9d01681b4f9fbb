#pragma once

#include "bubblesliders.h"

class QLineEdit;

/// The value of a slider, floating above its handle while the user works with it.
///
/// A click makes it an editor; what is typed moves the slider at once. After that the keyboard is
/// where a click on the slider leaves it.
class CBubbleWidget : public QWidget
{
    Q_OBJECT

public:
    CBubbleWidget(CESlider &slider, ColorBubbleCESlider::BubbleStyle style, QWidget *parent);
    ~CBubbleWidget() override;

    void setAlwaysVisible(bool always);

    /// Shows or hides the bubble, as mouse and focus are now.
    void updateVisibility();
    /// Follows the handle.
    void place();

    /// True while the user works with the slider, false after a press elsewhere.
    void setAttended(bool attended);
    /// Whether a point of the screen lies on the bubble or its slider.
    bool covers(const QPoint &globalPosition) const;

    bool eventFilter(QObject *watched, QEvent *event) override;

protected:
    bool event(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    bool isHovered() const;
    bool isEditing() const;
    void setEditing(bool editing);
    void finishEditing(bool isConfirmed);
    void cancelEditing();
    void passKeyboardOn();
    void applyText(const QString &text);
    void showValue();
    void fitText();

    CESlider &m_slider;
    const ColorBubbleCESlider::BubbleStyle m_style;
    QLineEdit *m_edit = nullptr; // a swatch has none
    bool m_alwaysVisible = false;
    bool m_attended = true;
    int m_positionBefore = 0;       // of the slider, when editing began
    QPointer<QWidget> m_focusAfter; // what gets the keyboard when it ends
};

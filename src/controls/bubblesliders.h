#pragma once

#include "ceslider.h"

#include <QPointer>

class CBubbleWidget;

/// The slider of all panels. A bubble above the handle shows the value, which can be typed there.
class ColorBubbleCESlider : public CESlider
{
    Q_OBJECT

public:
    enum BubbleStyle {
        GreyText,
        WhiteText,
        GreySwatch, ///< shows the value as a level of grey
    };

    ColorBubbleCESlider(QWidget *parent, bool wideCaption, int captionMargin);
    ~ColorBubbleCESlider() override;

    /// The widget that the bubble floats in: large enough to hold it above and beside the slider.
    /// Without one it is the slider's window.
    void setBubbleParent(QWidget *parent);
    void setBubbleStyle(BubbleStyle style);
    void setBubbleAlwaysVisible();
    void setNotShowBubble();

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    enum BubbleVisibility { InUse, Always, Never };

    /// Made when it is first needed; null when none may be shown.
    CBubbleWidget *bubble();

    QPointer<QWidget> m_bubbleParent;
    QPointer<CBubbleWidget> m_bubble;
    BubbleStyle m_bubbleStyle = GreyText;
    BubbleVisibility m_visibility = InUse;
};

/// What the sliders of both kinds of number have in common.
template <typename T>
class TSliderData
{
public:
    void initialize(const TSliderDescription<T> &description);

    T getLogicValue() const;
    T getLogicMinValue() const;
    T getLogicMaxValue() const;

protected:
    explicit TSliderData(CESlider *owner) : m_owner(owner) {}

private:
    T valueAt(int (RangeMapper::*end)() const) const;

    CESlider *m_owner;
};

class CIntegerBubbleCESlider : public ColorBubbleCESlider, public TSliderData<int>
{
    Q_OBJECT

public:
    explicit CIntegerBubbleCESlider(QWidget *parent = nullptr, bool wideCaption = true,
                                    int captionMargin = -1);
};

class CFloatBubbleCESlider : public ColorBubbleCESlider, public TSliderData<double>
{
    Q_OBJECT

public:
    explicit CFloatBubbleCESlider(QWidget *parent = nullptr);
};

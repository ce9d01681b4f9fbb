#include "bubblesliders.h"

#include "bubblewidget.h"
#include "internalslider.h"
#include "utils/log.h"

#include <QEvent>

namespace {

// The groove of sliders outside the panels, which lie on a lighter ground.
const QColor kLightGroove{0x99, 0x99, 0x99};

} // namespace

ColorBubbleCESlider::ColorBubbleCESlider(QWidget *parent, bool wideCaption, int captionMargin)
    : CESlider(parent, wideCaption, captionMargin)
{
    slider()->installEventFilter(this);
}

ColorBubbleCESlider::~ColorBubbleCESlider()
{
    delete m_bubble;
}

void ColorBubbleCESlider::setBubbleParent(QWidget *parent)
{
    m_bubbleParent = parent;
}

void ColorBubbleCESlider::setBubbleStyle(BubbleStyle style)
{
    m_bubbleStyle = style;
    if (style != GreyText)
        slider()->setGrooveColor(kLightGroove);
}

void ColorBubbleCESlider::setBubbleAlwaysVisible()
{
    m_visibility = Always;
    if (CBubbleWidget *shown = bubble())
        shown->setAlwaysVisible(true);
}

void ColorBubbleCESlider::setNotShowBubble()
{
    m_visibility = Never;
    delete m_bubble;
}

CBubbleWidget *ColorBubbleCESlider::bubble()
{
    if (!m_bubble && m_visibility != Never && mapper()) {
        m_bubble = new CBubbleWidget(*this, m_bubbleStyle,
                                     m_bubbleParent ? m_bubbleParent.data() : window());
        m_bubble->setAlwaysVisible(m_visibility == Always);
    }
    return m_bubble;
}

bool ColorBubbleCESlider::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type()) {
    case QEvent::Enter:
    case QEvent::FocusIn:
    case QEvent::MouseButtonPress:
        if (CBubbleWidget *shown = bubble())
            shown->setAttended(true);
        break;
    case QEvent::Leave:     // maybe for the bubble, which gets its event after this
    case QEvent::HoverMove: // no Enter comes when the panel has scrolled away and back
    case QEvent::FocusOut:
    case QEvent::Show:
    case QEvent::Hide:
    case QEvent::EnabledChange:
        if (m_bubble)
            QMetaObject::invokeMethod(m_bubble, &CBubbleWidget::updateVisibility,
                                      Qt::QueuedConnection);
        break;
    default:
        break;
    }
    return CESlider::eventFilter(watched, event);
}

template <typename T>
void TSliderData<T>::initialize(const TSliderDescription<T> &description)
{
    m_owner->initAs(description.label, description.singleStep, RangeMapper(description));
}

template <typename T>
T TSliderData<T>::getLogicValue() const
{
    return m_owner->getValue().template value<T>();
}

template <typename T>
T TSliderData<T>::valueAt(int (RangeMapper::*end)() const) const
{
    const std::optional<RangeMapper> &mapper = m_owner->mapper();
    if (!CHECK("TSliderData::valueAt", mapper.has_value()))
        return 0;
    return mapper->mapToLogic((*mapper.*end)()).template value<T>();
}

template <typename T>
T TSliderData<T>::getLogicMinValue() const
{
    return valueAt(&RangeMapper::minimum);
}

template <typename T>
T TSliderData<T>::getLogicMaxValue() const
{
    return valueAt(&RangeMapper::maximum);
}

template class TSliderData<int>;
template class TSliderData<double>;

CIntegerBubbleCESlider::CIntegerBubbleCESlider(QWidget *parent, bool wideCaption, int captionMargin)
    : ColorBubbleCESlider(parent, wideCaption, captionMargin), TSliderData<int>(this)
{
}

CFloatBubbleCESlider::CFloatBubbleCESlider(QWidget *parent)
    : ColorBubbleCESlider(parent, true, -1), TSliderData<double>(this)
{
}

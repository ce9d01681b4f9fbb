#include "bubblewidget.h"

#include "internalslider.h"
#include "kit/colors.h"
#include "shortcutoverridefilter.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPainter>
#include <QValidator>

#include <algorithm>

namespace {

constexpr int kHeight = 18;
constexpr int kMinimumWidth = 23;
constexpr int kTextMargin = 7;
const QColor kBackground{34, 34, 34};

// Watches the application while bubbles are shown: they hide on a press elsewhere, and follow their
// handles when the panel around them changes.
class VisibleBubbles : public QObject
{
public:
    static VisibleBubbles &instance()
    {
        static VisibleBubbles s_instance;
        return s_instance;
    }

    void add(CBubbleWidget *bubble)
    {
        if (m_bubbles.isEmpty())
            qApp->installEventFilter(this);
        m_bubbles.append(bubble);
    }

    void remove(CBubbleWidget *bubble)
    {
        if (m_bubbles.removeAll(bubble) > 0 && m_bubbles.isEmpty() && qApp)
            qApp->removeEventFilter(this);
    }

    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const QList<CBubbleWidget *> bubbles = m_bubbles; // hiding one changes the list
        switch (event->type()) {
        case QEvent::MouseButtonPress: {
            const QPoint mouse = static_cast<QMouseEvent *>(event)->globalPosition().toPoint();
            for (CBubbleWidget *bubble : bubbles) {
                if (!bubble->covers(mouse))
                    bubble->setAttended(false);
            }
            break;
        }
        case QEvent::Move:
        case QEvent::Resize:
            for (CBubbleWidget *bubble : bubbles) {
                bubble->place();
                const auto *moved = qobject_cast<QWidget *>(watched);
                if (moved && moved->isAncestorOf(bubble->parentWidget()))
                    bubble->updateVisibility(); // it may have scrolled from under the mouse
            }
            break;
        default:
            break;
        }
        return false;
    }

private:
    QList<CBubbleWidget *> m_bubbles;
};

} // namespace

CBubbleWidget::CBubbleWidget(CESlider &slider, ColorBubbleCESlider::BubbleStyle style,
                             QWidget *parent)
    : QWidget(parent), m_slider(slider), m_style(style)
{
    hide();
    setObjectName("bubbleWidget");
    resize(kMinimumWidth, kHeight);
    connect(slider.slider(), &QSlider::valueChanged, this, &CBubbleWidget::showValue);
    if (style == ColorBubbleCESlider::GreySwatch)
        return;

    setCursor(Qt::IBeamCursor);
    m_edit = new QLineEdit(this);
    m_edit->setAlignment(Qt::AlignCenter);
    m_edit->setContextMenuPolicy(Qt::NoContextMenu);
    m_edit->setFocusPolicy(Qt::ClickFocus);
    m_edit->setStyleSheet(
        QString("QLineEdit { margin: 0px; padding: 0px; border: none;"
                " min-height: 0px; background: transparent; font-size: 11px;"
                " color: %1; }")
            .arg(style == ColorBubbleCESlider::WhiteText ? "#ffffff" : "#ababab"));
    m_edit->installEventFilter(this);
    ShortcutOverrideFilter::installAt(*m_edit, {Qt::Key_Return, Qt::Key_Enter, Qt::Key_Escape});
    connect(m_edit, &QLineEdit::textEdited, this, &CBubbleWidget::applyText);
    connect(m_edit, &QLineEdit::textChanged, this, &CBubbleWidget::fitText);
    setEditing(false);
}

CBubbleWidget::~CBubbleWidget()
{
    VisibleBubbles::instance().remove(this);
}

void CBubbleWidget::setAlwaysVisible(bool always)
{
    m_alwaysVisible = always;
    updateVisibility();
}

void CBubbleWidget::updateVisibility()
{
    const CInternalSlider &slider = *m_slider.slider();
    const bool inUse = isEditing() || (m_attended && slider.hasFocus()) || isHovered();
    setVisible(slider.isVisible() && (m_alwaysVisible || (slider.isEnabled() && inUse)));
}

void CBubbleWidget::place()
{
    const CInternalSlider &slider = *m_slider.slider();
    const QRect handle = slider.handleRect();
    const QPoint above(handle.left() + (handle.width() - width()) / 2, handle.top() - height());
    QPoint position = parentWidget()->mapFromGlobal(slider.mapToGlobal(above));
    const QSize room = parentWidget()->size() - size();
    position.setX(std::clamp(position.x(), 0, std::max(0, room.width())));
    position.setY(std::clamp(position.y(), 0, std::max(0, room.height())));
    move(position);
}

void CBubbleWidget::setAttended(bool attended)
{
    m_attended = attended;
    if (!attended)
        finishEditing(false);
    updateVisibility();
}

bool CBubbleWidget::covers(const QPoint &globalPosition) const
{
    const auto contains = [&](const QWidget &widget) {
        return widget.rect().contains(widget.mapFromGlobal(globalPosition));
    };
    return contains(*this) || contains(*m_slider.slider());
}

// Qt notices that a widget has moved from under the mouse only when that moves, too.
bool CBubbleWidget::isHovered() const
{
    return (underMouse() || m_slider.slider()->underMouse()) && covers(QCursor::pos());
}

bool CBubbleWidget::isEditing() const
{
    return m_edit && !m_edit->isReadOnly();
}

// Unless the value is edited, the line edit lets the mouse through to the bubble.
void CBubbleWidget::setEditing(bool editing)
{
    if (!m_edit)
        return;
    showValue(); // the language, and so the decimal point, may have changed since
    m_edit->setReadOnly(!editing);
    m_edit->setAttribute(Qt::WA_TransparentForMouseEvents, !editing);
    if (editing) {
        delete m_edit->validator();
        m_edit->setValidator(m_slider.shownNumbers().createValidator(m_edit));
        m_edit->selectAll();
        m_edit->setFocus();
    } else {
        m_edit->deselect();
        showValue();
        passKeyboardOn();
    }
}

void CBubbleWidget::passKeyboardOn()
{
    if (window()->focusWidget() == m_edit)
        (m_focusAfter ? m_focusAfter.data() : m_slider.slider())->setFocus();
}

void CBubbleWidget::applyText(const QString &text)
{
    if (!m_edit->hasAcceptableInput())
        return; // a minus, say, that waits for its number
    if (const auto position = m_slider.shownNumbers().mapToVisual(QLocale().toDouble(text)))
        m_slider.setVisualValue(*position);
}

// The picture follows each keystroke, but only the end is worth an undo step.
void CBubbleWidget::finishEditing(bool isConfirmed)
{
    if (!isEditing())
        return;
    const bool isReported = isConfirmed || m_edit->isModified();
    setEditing(false);
    if (isReported)
        emit m_slider.slider()->changedManually();
}

void CBubbleWidget::cancelEditing()
{
    setEditing(false);
    m_slider.setVisualValue(m_positionBefore);
    emit m_slider.typingCancelled();
}

void CBubbleWidget::showValue()
{
    if (m_edit && !isEditing())
        m_edit->setText(m_slider.visualValueToBubbleString(m_slider.slider()->value()));
    update();
    place();
}

void CBubbleWidget::fitText()
{
    const int text = m_edit->fontMetrics().horizontalAdvance(m_edit->text());
    resize(std::max(kMinimumWidth, text + 2 * kTextMargin), kHeight);
    m_edit->setGeometry(rect().adjusted(2, 1, -2, -1));
    place();
}

bool CBubbleWidget::event(QEvent *event)
{
    switch (event->type()) {
    case QEvent::Show:
        VisibleBubbles::instance().add(this);
        raise();
        showValue();
        break;
    case QEvent::Hide:
        VisibleBubbles::instance().remove(this);
        break;
    case QEvent::Leave:
        // If the mouse goes to the slider, that gets its event only after this.
        QMetaObject::invokeMethod(this, &CBubbleWidget::updateVisibility, Qt::QueuedConnection);
        break;
    default:
        break;
    }
    return QWidget::event(event);
}

void CBubbleWidget::mousePressEvent(QMouseEvent *)
{
    if (!m_slider.isEnabled())
        return;
    if (!isEditing()) {
        m_positionBefore = m_slider.slider()->value();
        m_slider.slider()->focusByClick();
        m_focusAfter = QApplication::focusWidget();
    }
    setEditing(true);
}

bool CBubbleWidget::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == m_edit && !isEditing() && event->type() == QEvent::FocusIn)
        passKeyboardOn(); // what restores the focus doesn't know that editing is over
    if (watched != m_edit || !isEditing())
        return QWidget::eventFilter(watched, event);

    switch (event->type()) {
    case QEvent::ShortcutOverride: {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key != Qt::Key_Tab && key != Qt::Key_Backtab)
            break;
        // The key itself comes after this, and leads on from the slider.
        finishEditing(false);
        m_slider.slider()->setFocus(Qt::TabFocusReason);
        break;
    }
    case QEvent::KeyPress: {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Escape) // which would close the dialog around
            cancelEditing();
        else if (key == Qt::Key_Return || key == Qt::Key_Enter)
            finishEditing(true);
        else
            break;
        return true;
    }
    case QEvent::MouseButtonDblClick:
        m_edit->selectAll();
        return true;
    case QEvent::FocusOut:
        finishEditing(false);
        QMetaObject::invokeMethod(this, &CBubbleWidget::updateVisibility, Qt::QueuedConnection);
        break;
    default:
        break;
    }
    return QWidget::eventFilter(watched, event);
}

void CBubbleWidget::paintEvent(QPaintEvent *)
{
    QColor background = kBackground;
    if (m_style == ColorBubbleCESlider::GreySwatch) {
        const int level = std::clamp(
            m_slider.visualValueToBubbleString(m_slider.slider()->value()).toInt(), 0, 255);
        background = QColor(level, level, level);
    }
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Colors::Accent);
    painter.setBrush(background);
    painter.drawRoundedRect(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5), 4, 4);
}

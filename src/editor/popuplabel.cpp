#include "popuplabel.h"

#include "utils/log.h"

#include <QEvent>
#include <QGuiApplication>
#include <QHBoxLayout>
#include <QLabel>

namespace {

bool isDragging()
{
    return QGuiApplication::mouseButtons() != Qt::NoButton;
}

} // namespace

CPopupLabel::CPopupLabel(QWidget *owner, QWidget *parent)
    : QWidget(parent), m_owner(owner), m_row(new QHBoxLayout(this)), m_text(new QLabel)
{
    m_text->setObjectName("popupTextLabel");
    m_row->addWidget(m_text);
    setFocusPolicy(Qt::NoFocus);
    setAttribute(Qt::WA_TransparentForMouseEvents);
    setAttribute(Qt::WA_StyledBackground);
    setMinimumSize(140, 65);
    setSizePolicy(QSizePolicy::Minimum, QSizePolicy::Fixed);

    connect(&m_hideTimer, &QTimer::timeout, this, &QWidget::hide);
    hide();
}

QWidget *CPopupLabel::watchedWidget() const
{
    return m_owner ? m_owner.data() : parentWidget();
}

QRect CPopupLabel::watchedArea() const
{
    const QWidget *watched = watchedWidget();
    return {parentWidget()->mapFromGlobal(watched->mapToGlobal(QPoint())), watched->size()};
}

void CPopupLabel::updatePosition()
{
    const QRect area = watchedArea();
    move(area.x() + (area.width() - width()) / 2, area.y() + (area.height() - height()) / 4 * 3);
}

void CPopupLabel::adjustWidthToText()
{
    setFixedWidth(m_text->fontMetrics().horizontalAdvance(m_text->text()) + 100);
}

void CPopupLabel::hideAfter(int msec)
{
    m_hideTimer.start(msec);
}

bool CPopupLabel::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Move || event->type() == QEvent::Resize)
        QMetaObject::invokeMethod(
            this, [this] { updatePosition(); }, Qt::QueuedConnection);
    return QWidget::eventFilter(watched, event);
}

void CPopupLabel::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    updatePosition();
    raise();
    watchedWidget()->installEventFilter(this);
}

void CPopupLabel::hideEvent(QHideEvent *event)
{
    watchedWidget()->removeEventFilter(this);
    QWidget::hideEvent(event);
}

CProgressLabel::CProgressLabel(QWidget *owner, QWidget *parent)
    : CPopupLabel(owner, parent), m_animation(new QLabel)
{
    m_animation->setObjectName("AnimatedLabel");
    row()->insertStretch(0);
    row()->addWidget(m_animation);
    row()->addStretch();
    for (int i = 1; i <= 3; ++i) {
        const QPixmap frame(QStringLiteral(":/icons/processing/processing%1.png").arg(i));
        if (CHECK("CProgressLabel::CProgressLabel", !frame.isNull()))
            m_frames.append(frame);
    }
    showNextAnimationFrame();
    connect(&m_showTimer, &QTimer::timeout, this, &CProgressLabel::showUnlessDragging);
    m_frameTimer.setInterval(200);
    connect(&m_frameTimer, &QTimer::timeout, this, &CProgressLabel::showNextAnimationFrame);
    retranslate();
}

void CProgressLabel::showProgress()
{
    if (isDragging())
        hide();
    stay();
    m_showTimer.start();
}

void CProgressLabel::showUnlessDragging()
{
    if (isDragging())
        m_showTimer.start();
    else
        show();
}

void CProgressLabel::hideProgress()
{
    m_showTimer.stop();
    hideAfter(200);
}

void CProgressLabel::showNextAnimationFrame()
{
    if (m_frames.isEmpty())
        return;
    m_frame = (m_frame + 1) % m_frames.size();
    m_animation->setPixmap(m_frames[m_frame]);
}

void CProgressLabel::retranslate()
{
    textLabel()->setText(tr("Processing"));
    adjustWidthToText();
}

void CProgressLabel::changeEvent(QEvent *event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    CPopupLabel::changeEvent(event);
}

void CProgressLabel::showEvent(QShowEvent *event)
{
    CPopupLabel::showEvent(event);
    m_frameTimer.start();
}

void CProgressLabel::hideEvent(QHideEvent *event)
{
    CPopupLabel::hideEvent(event);
    m_frameTimer.stop();
}

CZoomLevelLabel::CZoomLevelLabel(QWidget *owner, QWidget *parent, int topOffset)
    : CPopupLabel(owner, parent), m_topOffset(topOffset)
{
    textLabel()->setAlignment(Qt::AlignCenter);
    row()->setContentsMargins(0, 0, 0, 0);
}

void CZoomLevelLabel::updatePosition()
{
    const QRect area = watchedArea();
    move(area.x() + (area.width() - width()) / 2, area.y() + m_topOffset);
}

void CZoomLevelLabel::adjustWidthToText()
{
    setFixedSize(100, 41);
}

void CZoomLevelLabel::showZoom(const QString &zoomText)
{
    if (zoomText.isEmpty())
        return;
    textLabel()->setText(QStringLiteral("%1 %").arg(zoomText));
    adjustWidthToText();
    show();
    hideAfter(1000);
}

void CZoomLevelLabel::showZoom(int percent)
{
    showZoom(QString::number(std::max(percent, 0)));
}

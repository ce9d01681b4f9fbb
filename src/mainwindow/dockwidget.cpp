#include "dockwidget.h"

#include "kit/windowhelpers.h"
#include "utils/settings.h"

#include <QBoxLayout>
#include <QGuiApplication>
#include <QMoveEvent>
#include <QScreen>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kTitleHeight = 23;
constexpr int kReachableMargin = 69; // of the dock stay on the screens
constexpr int kMomentMs = 1000;

QString floatingKey(const QDockWidget &dock)
{
    return "app_floating" + dock.objectName();
}

QString positionKey(const QDockWidget &dock)
{
    return "app_pos" + dock.objectName();
}

} // namespace

CDockWidget::CDockWidget(QWidget *parent)
    : QDockWidget(parent, Qt::FramelessWindowHint),
      m_title(new CDockTitle(this)),
      m_titleRow(new QHBoxLayout(m_title))
{
    m_title->setObjectName("dockTitleWidget");
    m_title->setAttribute(Qt::WA_StyledBackground);
    m_title->setFixedHeight(kTitleHeight);
    m_titleRow->setContentsMargins(10, 4, 9, 4);
    m_titleRow->addStretch();
    setTitleBarWidget(m_title);
    connect(this, &QDockWidget::topLevelChanged, this, [this] {
        adjustDockHeight();
        reapplyWidgetQss(*this);
    });
}

void CDockWidget::setAvailableHeight(std::function<int()> availableHeight)
{
    m_availableHeight = std::move(availableHeight);
}

void CDockWidget::setPanelWidth(int width)
{
    m_title->setFixedWidth(width);
    setFixedWidth(width);
}

void CDockWidget::onWidgetHeightChanged(int height)
{
    m_wantedHeight = height + kTitleHeight;
    adjustDockHeight();
}

void CDockWidget::adjustDockHeight()
{
    if (!m_availableHeight)
        return;
    if (isFloating()) {
        setFixedHeight(std::min(m_wantedHeight, int(m_availableHeight() * 0.95)));
        return;
    }
    setMinimumHeight(0);
    setMaximumHeight(QWIDGETSIZE_MAX);
}

bool CDockWidget::event(QEvent *event)
{
    // The dock can't be resized, though Qt shows such a cursor at its edges.
    if (event->type() == QEvent::CursorChange &&
        (cursor().shape() == Qt::SizeHorCursor || cursor().shape() == Qt::SizeVerCursor))
        setCursor(Qt::ArrowCursor);
    if (event->type() == QEvent::Close)
        m_sinceClosed.start();
    return QDockWidget::event(event);
}

QRect CDockWidget::reachableArea() const
{
    QRect area;
    for (const QScreen *screen : QGuiApplication::screens())
        area |= screen->availableGeometry();
    return area.adjusted(kReachableMargin - width(), 0, -kReachableMargin, -kReachableMargin);
}

void CDockWidget::moveEvent(QMoveEvent *event)
{
    QDockWidget::moveEvent(event);
    if (m_moving)
        return;
    m_moving = true;
    if (isFloating() && !reachableArea().contains(event->pos()))
        move(event->oldPos());
    emit posChanged();
    m_moving = false;
}

void CDockWidget::loadState()
{
    const CSettings settings;
    const QPoint position = settings.value(positionKey(*this)).toPoint();
    const QScreen *screen = QGuiApplication::screenAt(position);
    const bool floats = settings.value(floatingKey(*this), false).toBool() && screen &&
                        screen->availableGeometry().bottom() - position.y() > kTitleHeight;
    setFloating(floats);
    if (floats)
        move(position);
}

void CDockWidget::saveState() const
{
    CSettings settings;
    settings.setValue(floatingKey(*this), isFloating());
    if (isFloating())
        settings.setValue(positionKey(*this), pos());
}

bool CDockWidget::isJustClosed() const
{
    return isHidden() && m_sinceClosed.isValid() && !m_sinceClosed.hasExpired(kMomentMs);
}

bool CDockTitle::isFloating() const
{
    const auto *dock = qobject_cast<QDockWidget *>(parentWidget());
    return dock && dock->isFloating();
}

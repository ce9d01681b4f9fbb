#include "uilocker.h"

#include "controls/clickfocus.h"

#include <QApplication>

namespace {

constexpr int kBlockDelayMs = 800;
constexpr int kUnblockDelayMs = 200;

} // namespace

CMainWindowUiLocker::CMainWindowUiLocker(QObject *parent) : QObject(parent)
{
    connect(&m_timer, &QTimer::timeout, this, &CMainWindowUiLocker::onTimeout);
}

void CMainWindowUiLocker::block(bool bWithDelay)
{
    ++m_count;
    if (!bWithDelay)
        updateBlockingState();
    else if (m_count == 1)
        m_timer.start(kBlockDelayMs);
}

void CMainWindowUiLocker::unblock(bool bWithDelay)
{
    if (m_count == 0 || --m_count > 0)
        return;
    if (bWithDelay)
        m_timer.start(kUnblockDelayMs);
    else
        updateBlockingState();
}

void CMainWindowUiLocker::onTimeout()
{
    // A drag or a number that is typed keeps the engine busy, too, and must not be interrupted.
    // Nor must a menu that is open.
    const bool isInUse = QGuiApplication::mouseButtons() != Qt::NoButton || isTyping() ||
                         QApplication::activePopupWidget();
    if (m_count > 0 && isInUse)
        m_timer.start(kUnblockDelayMs);
    else
        updateBlockingState();
}

void CMainWindowUiLocker::updateBlockingState()
{
    m_timer.stop();
    const bool block = m_count > 0;
    if (std::exchange(m_isBlocking, block) != block)
        emit blockingChanged(block);
}

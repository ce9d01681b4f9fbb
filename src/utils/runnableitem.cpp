#include "runnableitem.h"

#include "log.h"
#include "waiting.h"

#include <QCoreApplication>
#include <QThread>

#include <mutex>
#include <shared_mutex>

bool CRunnableItem::stopRequired() const
{
    return m_stop || QThread::currentThread()->isInterruptionRequested() ||
           QCoreApplication::closingDown();
}

void CRunnableItem::waitFinishBlocking() const
{
    waitBlocking([this] { return isFinished(); });
}

// Held open by every thread inside the item. Closing it waits for them and turns later ones away.
struct CQRunnableItem::Gate
{
    std::shared_mutex mutex;
    CQRunnableItem *item;

    void pass()
    {
        const std::shared_lock inside(mutex);
        if (item)
            item->work();
    }
};

CQRunnableItem::CQRunnableItem(bool emitSignals, QObject *parent)
    : QObject(parent), m_emitSignals(emitSignals), m_gate(std::make_shared<Gate>())
{
    m_gate->item = this;
}

CQRunnableItem::~CQRunnableItem()
{
    closeGate();
}

void CQRunnableItem::start(QThreadPool *pool)
{
    pool->start([gate = m_gate] { gate->pass(); });
}

void CQRunnableItem::run()
{
    const std::shared_ptr gate = m_gate;
    gate->pass();
}

void CQRunnableItem::work()
{
    if (stopRequired())
        return;
    if (m_emitSignals)
        emit started();
    bool ok = false;
    enterExcecutableSection();
    try {
        ok = doRun();
    } catch (const std::exception &exception) {
        JUV_NAMESPACE::writeLog('E', "CQRunnableItem::run", exception.what());
    } catch (...) {
        JUV_NAMESPACE::writeLog('E', "CQRunnableItem::run", "Unknown exception");
    }
    leaveExcecutableSection();
    if (m_emitSignals)
        emit finished(ok, stopRequired());
}

void CQRunnableItem::stop()
{
    if (stopRequired())
        return;
    doBeforeStopped();
    setStopFlag(true);
    if (m_emitSignals)
        emit wantsToStop();
    doStopped();
}

void CQRunnableItem::stopAndWait()
{
    stop();
    closeGate();
}

void CQRunnableItem::closeGate()
{
    const std::unique_lock closed(m_gate->mutex);
    m_gate->item = nullptr;
}

#include "operationcompletionwaiter.h"

#include "log.h"

namespace JUV_NAMESPACE {

COperationCompletionWaiter::COperationCompletionWaiter(QObject *parent) : QObject(parent) {}

COperationCompletionWaiter::COperationCompletionWaiter(const QObject *sender, const char *signal,
                                                       QObject *parent)
    : COperationCompletionWaiter(parent)
{
    if (CHECK("JUV_NAMESPACE::COperationCompletionWaiter::COperationCompletionWaiter",
              sender && signal))
        watch(sender, signal, SLOT(onOperationCompleted()));
}

void COperationCompletionWaiter::watch(const QObject *sender, const char *signal, const char *slot)
{
    connect(sender, signal, this, slot);
    // A sender that is gone won't signal any more. Queued: a signal may still be on its way.
    connect(sender, SIGNAL(destroyed()), this, SLOT(onOperationCompleted()), Qt::QueuedConnection);
}

void COperationCompletionWaiter::startWaiting()
{
    if (m_completed)
        return;
    m_loop.wakeUp(); // else events that were posted before may have to wait for new ones
    m_loop.exec();
}

void COperationCompletionWaiter::onOperationCompleted()
{
    m_completed = true;
    m_loop.quit();
}

COperationCompletionWaiterWithResult::COperationCompletionWaiterWithResult(const QObject *sender,
                                                                           const char *signal,
                                                                           QObject *parent)
    : COperationCompletionWaiter(parent)
{
    if (CHECK("JUV_NAMESPACE::COperationCompletionWaiterWithResult::"
              "COperationCompletionWaiterWithResult",
              sender && signal))
        watch(sender, signal, SLOT(onOperationCompleted(bool)));
}

bool COperationCompletionWaiterWithResult::isOperationSuccess() const
{
    CHECK("JUV_NAMESPACE::COperationCompletionWaiterWithResult::isOperationSuccess",
          isOperationCompleted());
    return m_success;
}

void COperationCompletionWaiterWithResult::onOperationCompleted(bool success)
{
    m_success = success;
    COperationCompletionWaiter::onOperationCompleted();
}

} // namespace JUV_NAMESPACE

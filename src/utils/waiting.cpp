#include "waiting.h"

#include "excludeuserinput.h"

#include <QThread>

#include <memory>

void waitBlocking(const ICustomWaitPredicate &predicate)
{
    while (!predicate())
        QThread::msleep(1);
}

void waitNonBlocking(const ICustomWaitPredicate &predicate, bool excludeUserInput)
{
    std::unique_ptr<CExcludeUserInpuEventsFilter> filter;
    if (excludeUserInput)
        filter = std::make_unique<CExcludeUserInpuEventsFilter>(QCoreApplication::instance());
    const auto events =
        excludeUserInput ? QEventLoop::ExcludeUserInputEvents : QEventLoop::AllEvents;
    while (!predicate()) {
        // Without this, events that were posted before may have to wait for new ones.
        QCoreApplication::sendPostedEvents();
        QCoreApplication::processEvents(events);
        QThread::msleep(1);
    }
}

void waitBlockingAtomicIntValue(const QAtomicInt &atomic, int value)
{
    waitBlocking([&] { return atomic.loadAcquire() == value; });
}

void waitNonBlockingAtomicIntValue(const QAtomicInt &atomic, int value, bool excludeUserInput)
{
    waitNonBlocking([&] { return atomic.loadAcquire() == value; }, excludeUserInput);
}

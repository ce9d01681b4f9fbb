#pragma once

#include <QFutureWatcher>
#include <QThreadPool>

#include <memory>

/// For work that may hang, as on a share that is gone. So nobody waits for these threads when the
/// program ends, and the ones with which Qt paints are left to it.
QThreadPool *backgroundThreads();

/// Runs work in the background, then hands its result to the owner's thread. An owner that is gone
/// by then isn't told: the work must not use it.
template <typename Work, typename Then>
void runInBackground(QObject *owner, const Work &work, const Then &then,
                     QThreadPool *pool = backgroundThreads())
{
    using Result = std::invoke_result_t<Work>;
    auto *const watcher = new QFutureWatcher<Result>(owner);
    QObject::connect(watcher, &QFutureWatcherBase::finished, owner, [watcher, then] {
        watcher->deleteLater();
        then(watcher->result());
    });
    const auto promise = std::make_shared<QPromise<Result>>();
    watcher->setFuture(promise->future());
    pool->start([promise, work] {
        promise->start();
        promise->addResult(work());
        promise->finish();
    });
}

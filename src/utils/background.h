#pragma once

#include <QFutureWatcher>
#include <QThreadPool>

#include <memory>

/// For work that may hang, as on a share that is gone. The program can end all the same, and Qt's
/// own pool stays free for painting.
QThreadPool *backgroundThreads();

/// For smart pointers to open files: a share that keeps silent lets nobody close them, either.
inline constexpr auto deleteInBackground = [](const auto *object) {
    backgroundThreads()->start([object] { delete object; });
};

/// Runs work in the background, then calls `then` with its result in the owner's thread, unless the
/// owner is gone by then. So the work must not use the owner.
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

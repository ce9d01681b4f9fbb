#pragma once

#include "globaltaskspool.h"
#include "utils/singleshottimer.h"

#include <QObject>

#include <vector>

/// The tasks of one client, which are cancelled and waited for together.
///
/// Belongs to the thread that made it. None of its tasks outlives it.
class CProcessEngineJob : public QObject
{
    Q_OBJECT

public:
    CProcessEngineJob();
    ~CProcessEngineJob() override;

    void addTask(std::unique_ptr<CBaseTask> task, SameId sameId = SameId::ReplacesWaiting);
    /// Holds tasks back until none has been added for 50 ms.
    void addDeferredTask(std::unique_ptr<CBaseTask> task);
    void pushPendingTasksToPool();

    /// Drops tasks that don't run yet.
    void cancelPendingTasks(const TaskPredicate &selects = {});
    void cancelRunningTask(const TaskPredicate &selects = {});
    /// Cancels everything and blocks until nothing runs any more.
    void stop();
    /// Lets the tasks finish. Events are handled meanwhile, but no user input.
    void wait();

    /// Whether tasks wait, held back or in the pool.
    bool hasPendingTasks() const;
    /// Whether tasks wait or run.
    bool isActive() const;

private:
    CGlobalTasksPool &m_pool;
    std::vector<std::unique_ptr<CBaseTask>> m_deferred;
    SingleshotTimer m_timer{50};
};

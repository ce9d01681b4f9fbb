#include "processenginejob.h"

#include "utils/waiting.h"

CProcessEngineJob::CProcessEngineJob() : m_pool(CGlobalTasksPool::instance())
{
    connect(&m_timer, &QTimer::timeout, this, &CProcessEngineJob::pushPendingTasksToPool);
}

CProcessEngineJob::~CProcessEngineJob()
{
    stop();
}

void CProcessEngineJob::addTask(std::unique_ptr<CBaseTask> task, SameId sameId)
{
    m_pool.addSequential(std::move(task), this, sameId);
}

void CProcessEngineJob::addDeferredTask(std::unique_ptr<CBaseTask> task)
{
    m_deferred.push_back(std::move(task));
    m_timer.start();
}

void CProcessEngineJob::pushPendingTasksToPool()
{
    m_timer.stop();
    for (auto &task : std::exchange(m_deferred, {}))
        addTask(std::move(task));
}

void CProcessEngineJob::cancelPendingTasks(const TaskPredicate &selects)
{
    std::erase_if(m_deferred, [&](const auto &task) { return !selects || selects(*task); });
    if (m_deferred.empty())
        m_timer.stop();
    m_pool.removeWaitingTasks(this, selects);
}

void CProcessEngineJob::cancelRunningTask(const TaskPredicate &selects)
{
    m_pool.cancelRunningTask(this, selects);
}

void CProcessEngineJob::stop()
{
    cancelPendingTasks();
    cancelRunningTask();
    m_pool.waitForJob(this);
}

void CProcessEngineJob::wait()
{
    pushPendingTasksToPool();
    waitNonBlocking([this] { return !isActive(); }, true);
}

bool CProcessEngineJob::hasPendingTasks() const
{
    return !m_deferred.empty() || m_pool.hasTasksOfJob(this);
}

bool CProcessEngineJob::isActive() const
{
    // In the order in which tasks move on, so that none is missed between the two checks.
    return hasPendingTasks() || m_pool.isJobExecuting(this);
}

#include "globaltaskspool.h"

#include "platform/threadname.h"

#include <QCoreApplication>

#include <algorithm>
#include <vector>

void CGlobalTasksPool::addSequential(std::unique_ptr<CBaseTask> task, const CProcessEngineJob *job,
                                     SameId sameId)
{
    if (!task)
        return;
    std::unique_ptr<CBaseTask> replaced; // outlives the lock: tasks are never deleted under it
    const std::lock_guard lock(m_mutex);
    if (m_stopped) {
        replaced = std::move(task);
        return;
    }
    const auto same = std::find_if(m_waiting.begin(), m_waiting.end(), [&](const auto &waiting) {
        return waiting.second.job == job && waiting.second.task->id() == task->id();
    });
    if (same != m_waiting.end()) {
        if (sameId == SameId::KeepsWaiting) {
            replaced = std::move(task);
            return;
        }
        replaced = std::move(same->second.task);
        m_waiting.erase(same);
    }
    const unsigned type = task->taskType();
    m_waiting.emplace(type, Entry{job, std::move(task)});
    if (!m_thread.joinable()) {
        m_thread = std::thread(&CGlobalTasksPool::runTasks, this);
        // Before static objects are destroyed, which tasks may use.
        qAddPostRoutine([] { instance().stop(); });
    }
    m_changed.notify_all();
}

void CGlobalTasksPool::runTasks()
{
    setCurrentThreadNameDebug("TasksPool");
    std::unique_lock lock(m_mutex);
    while (true) {
        m_changed.wait(lock, [this] { return m_stopped || !m_waiting.empty(); });
        if (m_stopped)
            return;
        m_running = std::move(m_waiting.extract(m_waiting.begin()).mapped());
        CBaseTask &task = *m_running.task;

        lock.unlock();
        runGuarded(task.id(), [&task] {
            Juv::Progress progress(&task);
            if (!progress.TestCancel())
                task.run(progress);
        });
        lock.lock();

        // The job counts as running until the task is gone, with all that it may refer to.
        std::unique_ptr<CBaseTask> finished = std::move(m_running.task);
        lock.unlock();
        finished.reset();
        lock.lock();
        m_running.job = nullptr;
        m_changed.notify_all();
    }
}

void CGlobalTasksPool::removeWaitingTasks(const CProcessEngineJob *job,
                                          const TaskPredicate &selects)
{
    std::vector<std::unique_ptr<CBaseTask>> removed; // outlives the lock
    const std::lock_guard lock(m_mutex);
    for (auto waiting = m_waiting.begin(); waiting != m_waiting.end();) {
        Entry &entry = waiting->second;
        if (entry.job != job || (selects && !selects(*entry.task))) {
            ++waiting;
            continue;
        }
        removed.push_back(std::move(entry.task));
        waiting = m_waiting.erase(waiting);
    }
    m_changed.notify_all();
}

void CGlobalTasksPool::cancelRunningTask(const CProcessEngineJob *job, const TaskPredicate &selects)
{
    const std::lock_guard lock(m_mutex);
    if (m_running.task && m_running.job == job && (!selects || selects(*m_running.task)))
        m_running.task->setCancelFlag();
}

bool CGlobalTasksPool::hasTasksOfJob(const CProcessEngineJob *job) const
{
    const std::lock_guard lock(m_mutex);
    return isWaiting(job);
}

bool CGlobalTasksPool::isJobExecuting(const CProcessEngineJob *job) const
{
    const std::lock_guard lock(m_mutex);
    return m_running.job == job;
}

void CGlobalTasksPool::waitForJob(const CProcessEngineJob *job)
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [&] { return m_running.job != job && !isWaiting(job); });
}

void CGlobalTasksPool::stop()
{
    std::multimap<unsigned, Entry> removed; // outlives the lock
    {
        const std::lock_guard lock(m_mutex);
        m_stopped = true;
        removed.swap(m_waiting);
        if (m_running.task)
            m_running.task->setCancelFlag();
        m_changed.notify_all();
    }
    if (m_thread.joinable())
        m_thread.join();
}

bool CGlobalTasksPool::isWaiting(const CProcessEngineJob *job) const
{
    return std::any_of(m_waiting.begin(), m_waiting.end(),
                       [job](const auto &waiting) { return waiting.second.job == job; });
}

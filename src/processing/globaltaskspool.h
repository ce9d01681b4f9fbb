#pragma once

#include "basetask.h"
#include "utils/singleton.h"

#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

class CProcessEngineJob;

/// Selects tasks; an empty one selects all.
using TaskPredicate = std::function<bool(const CBaseTask &)>;

/// What happens when a task with the same id still waits.
enum class SameId {
    ReplacesWaiting,
    KeepsWaiting, ///< the new task is dropped
};

/// Runs the background work of the whole program: one task at a time, on one thread.
class CGlobalTasksPool : public Singleton<CGlobalTasksPool>
{
public:
    /// Deletes the task at once when it isn't wanted, or after `stop`.
    void addSequential(std::unique_ptr<CBaseTask> task, const CProcessEngineJob *job,
                       SameId sameId);
    void removeWaitingTasks(const CProcessEngineJob *job, const TaskPredicate &selects = {});
    void cancelRunningTask(const CProcessEngineJob *job, const TaskPredicate &selects = {});

    bool hasTasksOfJob(const CProcessEngineJob *job) const; ///< waiting ones
    bool isJobExecuting(const CProcessEngineJob *job) const;
    /// Blocks until the job has no task left, waiting or running.
    void waitForJob(const CProcessEngineJob *job);

    /// Cancels everything and ends the thread, for good.
    void stop();

private:
    friend class Singleton<CGlobalTasksPool>;
    CGlobalTasksPool() = default;
    ~CGlobalTasksPool() { stop(); }

    struct Entry
    {
        const CProcessEngineJob *job = nullptr;
        std::unique_ptr<CBaseTask> task;
    };

    void runTasks();
    bool isWaiting(const CProcessEngineJob *job) const;

    mutable std::mutex m_mutex; // guards all that follows
    std::condition_variable m_changed;
    std::multimap<unsigned, Entry> m_waiting; // by type; equal ones keep their order
    Entry m_running;
    bool m_stopped = false;
    std::thread m_thread;
};

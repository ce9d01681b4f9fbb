#pragma once

#include "saverlink/commands.h"

#include <QObject>
#include <QThreadPool>
#include <QTimer>

#include <memory>
#include <vector>

namespace BackgroundProcessing {

/// Saves pictures one after the other, and reports the progress. Those from or to a share only hold
/// up each other, as it may keep silent.
class SaveQueue : public QObject
{
    Q_OBJECT

public:
    SaveQueue();
    /// Drops everything.
    ~SaveQueue() override;

    void addTask(const ApplicationCommand::CFileProcessCommand &command);
    /// Drops everything. Nothing more is reported about these pictures, only the end of the work on
    /// them.
    void clear();
    bool isIdle() const { return m_running.empty() && m_waiting.empty(); }
    /// Whether the work on all pictures ends within the time, also on dropped ones.
    bool waitForDone(int milliseconds) { return m_threads.waitForDone(milliseconds); }

signals:
    /// Reports for the main program: each start and end of a picture, and the progress. The total
    /// is 0 when nothing is left to do, or nothing of what was dropped.
    void reported(const ApplicationCommand::CApplicationCommand &report);

private:
    struct Task;
    using TaskPtr = std::shared_ptr<Task>;

    void startWaitingTasks();
    void begin(const TaskPtr &task);
    void cancelRunning();
    ApplicationCommand::CFileProcessingFinishedCommand process(const TaskPtr &task);
    void finish(const TaskPtr &task,
                const ApplicationCommand::CFileProcessingFinishedCommand &report);
    void reportProgress(double ofPicture);
    void reportEmpty();

    std::vector<TaskPtr> m_waiting;
    std::vector<TaskPtr> m_running;  // the newest last
    qsizetype m_totalFilesCount = 0; // since the queue was last empty
    QTimer m_progressTimer;
    QThreadPool m_threads; // the last member: it waits for its work
};

} // namespace BackgroundProcessing

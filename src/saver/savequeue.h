#pragma once

#include "saverlink/commands.h"

#include <QObject>
#include <QThreadPool>
#include <QTimer>

#include <memory>
#include <vector>

namespace BackgroundProcessing {

/// Saves pictures one after the other, and tells how far it is. Those that go from or to a share
/// only hold up each other, for it may keep silent.
class SaveQueue : public QObject
{
    Q_OBJECT

public:
    SaveQueue();
    /// Drops everything.
    ~SaveQueue() override;

    void addTask(const ApplicationCommand::CFileProcessCommand &command);
    /// Drops everything. Nothing more is told of these pictures, only when the work on them is
    /// over.
    void clear();
    bool isIdle() const { return m_running.empty() && m_waiting.empty(); }
    /// Whether the work on all pictures ends within the time, also on dropped ones.
    bool waitForDone(int milliseconds) { return m_threads.waitForDone(milliseconds); }

signals:
    /// What the main program is told: each start and end of a picture, and the progress. The total
    /// is 0 when nothing is left to do, or nothing of what was dropped.
    void reported(const ApplicationCommand::CApplicationCommand &report);

private:
    struct Task;
    using TaskPtr = std::shared_ptr<Task>;

    void beginWaiting();
    void begin(const TaskPtr &task);
    void cancelRunning();
    ApplicationCommand::CFileProcessingFinishedCommand process(const TaskPtr &task);
    void finish(const TaskPtr &task,
                const ApplicationCommand::CFileProcessingFinishedCommand &report);
    void tellProgress(double ofPicture);
    void tellEmpty();

    std::vector<TaskPtr> m_waiting;
    std::vector<TaskPtr> m_running;  // the newest last
    qsizetype m_totalFilesCount = 0; // since there was last nothing to do
    QTimer m_progressTimer;
    QThreadPool m_threads; // the last member: it waits for its work
};

} // namespace BackgroundProcessing

#pragma once

#include "saverlink/commands.h"

#include <QObject>
#include <QThreadPool>
#include <QTimer>

#include <deque>
#include <memory>

namespace BackgroundProcessing {

/// Saves pictures one after the other, on a thread of its own, and tells how far it is.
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
    bool isIdle() const { return !m_running && m_waiting.empty(); }
    /// Whether the work on all pictures ends within the time, also on dropped ones.
    bool waitForDone(int milliseconds) { return m_thread.waitForDone(milliseconds); }

signals:
    /// What the main program is told: each start and end of a picture, and the progress. The total
    /// is 0 when nothing is left to do.
    void reported(const ApplicationCommand::CApplicationCommand &report);

private:
    struct Task;

    void processNextImage();
    ApplicationCommand::CFileProcessingFinishedCommand process(Task &task);
    void finish(const ApplicationCommand::CFileProcessingFinishedCommand &report);
    void tellProgress(double ofPicture);
    void tellEmpty();

    std::deque<std::shared_ptr<Task>> m_waiting;
    std::shared_ptr<Task> m_running;
    qsizetype m_totalFilesCount = 0; // since there was last nothing to do
    QTimer m_progressTimer;
    QThreadPool m_thread; // the last member: it waits for its work
};

} // namespace BackgroundProcessing

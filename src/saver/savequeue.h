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
    /// Drops everything. Nothing more is told of these pictures.
    void clear();

signals:
    void processingStarted(const QString &inputFilePath, const QString &outputFilePath);
    /// The output path is empty when it never came to that.
    void fileProcessed(const QString &inputFilePath, const QString &outputFilePath,
                       ApplicationCommand::SaveErrorCode error);
    /// The progress of the picture in work, in percent. The total is 0 when nothing is left to do.
    void progressChanged(double currentFileProgress, qsizetype alreadyProcessedFilesCount,
                         qsizetype totalFilesCount);

private:
    struct Task;

    void processNextImage();
    void start(std::shared_ptr<Task> task);
    void finish(ApplicationCommand::SaveErrorCode error);
    void tellProgress();
    void tellEmpty();

    std::deque<std::shared_ptr<Task>> m_waiting;
    std::shared_ptr<Task> m_running;
    qsizetype m_totalFilesCount = 0; // since there was last nothing to do
    QTimer m_progressTimer;
    QThreadPool m_thread; // the last member: it waits for its work
};

} // namespace BackgroundProcessing

#pragma once

#include "imagesaverprocess.h"
#include "pendingfile.h"
#include "processing/ibackgroundsaver.h"
#include "utils/singleshottimer.h"
#include "utils/singleton.h"
#include "utils/waiting.h"

#include <QFileInfo>
#include <QPointer>

#include <memory>

class CBackgroundSaverProgressWidget;

namespace BackgroundProcessing {
class SaveQueue;
}

/// Saves pictures in a separate process, so that the user can go on working meanwhile. When that
/// process isn't available, this one does the same work.
///
/// What the main window does with it:
///     CBackgroundSaver &saver = CBackgroundSaver::instance();
///     saver.setProgressContainerWidget(ui->wBackgroundProgressWidget); // in the constructor,
///     connect(&saver, &CBackgroundSaver::imageSaveComplete, ...);      // then these
///     connect(&saver, &CBackgroundSaver::imageSaveError, ...);
///     engine.saveOpenedFile(path, quality, compress, to8Bits, &saver); // for every save
///     saver.waitToClose([&] { return saver.pendingFiles().isEmpty(); }); // in its close event
///     saver.closeDaemon();                                             // in the destructor
/// Some pictures are saved by the engine itself, which emits `IProcessEngine::fileSaveCompleted`.
class CBackgroundSaver : public IBackgroundSaver, public Singleton<CBackgroundSaver>
{
    Q_OBJECT

public:
    ~CBackgroundSaver() override;

    /// Puts the strip that shows the progress into a widget, where it slides in and out.
    void setProgressContainerWidget(QWidget *container);

    bool process(const ApplicationCommand::CFileProcessCommand &command) override;
    bool isReading(const QString &path) const override;
    bool isWriting(const QString &path) const override;
    /// Whether all remaining pictures wait for shares that keep silent.
    bool isStuck() const;
    /// Waits until the predicate holds. The user can only cancel the saving, or quit.
    void wait(const ICustomWaitPredicate &predicate);
    /// The same for a window that is closing: it also ends when the user closes the window again,
    /// or after `stopWaiting`.
    void waitToClose(const ICustomWaitPredicate &predicate);
    /// False when no closing window waits.
    bool stopWaiting() { return std::exchange(m_isWaitingToClose, false); }

    /// From the first picture until the saver has nothing left to do.
    bool isProcessing() const { return m_processing; }
    qsizetype pendingFilesCount() const { return m_pending.size(); }
    const QList<PendingFile> &pendingFiles() const { return m_pending; }
    /// Pictures that could not be saved, unless they were saved later or given up by the user.
    QList<PendingFile> failedFiles() const;

public slots:
    void cancelPendingTasks();
    /// Saves a picture, also one whose save has failed before.
    void add(const PendingFile &file);
    /// Ends the saver and all that belongs to it. What it hasn't saved is lost.
    void closeDaemon();
    /// For trying out what happens when the saver crashes.
    void crashDaemon();

signals:
    void imageSaveComplete(const QFileInfo &inputPath, const QFileInfo &outputPath);
    void imageSaveStarted(const QFileInfo &inputPath, const QFileInfo &outputPath);
    void imageSaveError(const QFileInfo &path, ApplicationCommand::SaveErrorCode error);
    /// One picture is done, successfully or not.
    void imageSaveCompleated(bool res);
    void progressChanged(double currentProgress, int processedCount, int totalCount);
    void backgroundProcessingStarted(int addedFilesCount);
    void backgroundProcessingFinished();
    void batchFileProcessed(const QString &strOutputFile, bool bSuccess);
    void batchFinished();

    /// The reason is "Crashed" or "Hangout", for statistics.
    void daemonTerminatedAbnormally(const QString &reason);

private:
    friend class Singleton<CBackgroundSaver>;
    CBackgroundSaver();

    void handOver(const PendingFile &file);
    /// Starts the saver when there is none.
    void sendToSaver(const ApplicationCommand::CApplicationCommand &command);
    void onNewCommandReceived(const ApplicationCommand::CApplicationCommand &command);
    void onFileFinished(const ApplicationCommand::CFileProcessingFinishedCommand &report);
    void onProgress(const ApplicationCommand::CProcessingProgressCommand &report);
    void onDaemonClosed(CImageSaverProcess::End end);
    void onSilence();
    void saveByOurselves();
    /// Cancels its work. What hangs is left to itself.
    void leaveOwnQueue(int patience);
    void endBatch();
    void reportError(const PendingFile &file, ApplicationCommand::SaveErrorCode error);
    void reportPendingFiles(ApplicationCommand::SaveErrorCode error);
    void checkCrashState();

    std::unique_ptr<CImageSaverProcess> m_saver;                 // null while none runs
    std::unique_ptr<BackgroundProcessing::SaveQueue> m_ownQueue; // in place of the saver, or null
    SingleshotTimer m_answerTimer{5000}; // from a cancellation until the work has stopped
    QPointer<CBackgroundSaverProgressWidget> m_progressWidget;
    bool m_processing = false;
    bool m_isWaitingToClose = false;
    QList<PendingFile> m_pending; // without a result yet, in the order of the queue
};

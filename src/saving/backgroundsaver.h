#pragma once

#include "processing/ibackgroundsaver.h"
#include "utils/singleton.h"

#include <QFileInfo>
#include <QPointer>

#include <memory>

class CBackgroundSaverProgressWidget;
class CImageSaverProcess;

/// Saves pictures in a process of their own, so that the user goes on working meanwhile.
///
/// What the main window does with it:
///     CBackgroundSaver &saver = CBackgroundSaver::instance();
///     saver.setProgressContainerWidget(ui->wBackgroundProgressWidget); // in the constructor,
///     connect(&saver, &CBackgroundSaver::imageSaveComplete, ...);      // then these
///     connect(&saver, &CBackgroundSaver::imageSaveError, ...);
///     engine.saveOpenedFile(path, quality, compress, to8Bits, &saver); // for every save
///     if (saver.isProcessing() && !saver.waitForPendingFiles()) ...    // when it is to be closed
///     saver.closeDaemon();                                             // in the destructor
/// A picture that the engine rather saves by itself is told by `IProcessEngine::fileSaveCompleted`.
class CBackgroundSaver : public IBackgroundSaver, public Singleton<CBackgroundSaver>
{
    Q_OBJECT

public:
    ~CBackgroundSaver() override;

    /// Puts the strip that shows the progress into a widget, where it slides in and out.
    void setProgressContainerWidget(QWidget *container);

    bool process(const ApplicationCommand::CFileProcessCommand &command) override;
    void waitForFile(const QString &path) override;

    /// From the first picture until the saver has nothing left to do.
    bool isProcessing() const { return m_processing; }
    qsizetype pendingFilesCount() const { return m_pending.size(); }
    /// Returns when nothing is left to do: true if every picture was saved. Events are handled
    /// meanwhile, but no user input.
    bool waitForPendingFiles();

public slots:
    void cancelPendingTasks();
    /// Ends the saver and all that belongs to it. What it hasn't saved is lost.
    void closeDaemon();
    /// To try what follows from a crash of the saver.
    void crashDaemon();

signals:
    void imageSaveComplete(const QFileInfo &inputPath, const QFileInfo &outputPath);
    void imageSaveStarted(const QFileInfo &inputPath, const QFileInfo &outputPath);
    void imageSaveError(const QFileInfo &path, ApplicationCommand::SaveErrorCode error);
    /// One picture is done, well or not.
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

    struct PendingFile
    {
        QString input;
        QString output;
    };

    bool startBackgroundServer();
    void onNewCommandReceived(const ApplicationCommand::CApplicationCommand &command);
    void onFileFinished(const ApplicationCommand::CFileProcessingFinishedCommand &report);
    void onProgress(const ApplicationCommand::CProcessingProgressCommand &report);
    void onDaemonClosed();
    void reportPendingFiles(ApplicationCommand::SaveErrorCode error);
    void checkCrashState();

    std::unique_ptr<CImageSaverProcess> m_saver; // null while none runs
    QPointer<CBackgroundSaverProgressWidget> m_progressWidget;
    bool m_processing = false;
    QList<PendingFile> m_pending; // without a result yet, in the order of the queue
};

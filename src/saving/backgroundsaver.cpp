#include "backgroundsaver.h"

#include "backgroundsaverprogresswidget.h"
#include "crash/crashwatcher.h"
#include "imagesaverprocess.h"
#include "utils/applicationstate.h"
#include "utils/filehelpers.h"
#include "utils/log.h"
#include "utils/waiting.h"

#include <QHBoxLayout>

#include <algorithm>

using namespace ApplicationCommand;
using namespace JUV_NAMESPACE;

CBackgroundSaver::CBackgroundSaver()
{
    // The first to hear of a result, before the strip and the main window.
    connect(this, &CBackgroundSaver::imageSaveComplete, this,
            [this] { emit imageSaveCompleated(true); });
    connect(this, &CBackgroundSaver::imageSaveError, this, [this](const QFileInfo &path) {
        emit processingFailed(path.filePath());
        emit imageSaveCompleated(false);
    });
}

CBackgroundSaver::~CBackgroundSaver() = default;

void CBackgroundSaver::setProgressContainerWidget(QWidget *container)
{
    constexpr const char *kFunction = "CBackgroundSaver::setProgressContainerWidget";
    if (!CHECK(kFunction, container))
        return;
    CHECK(kFunction, !m_progressWidget);
    auto *const widget = new CBackgroundSaverProgressWidget;
    m_progressWidget = widget;
    connect(this, &CBackgroundSaver::imageSaveError, widget,
            &CBackgroundSaverProgressWidget::onImageSaveError);
    connect(this, &CBackgroundSaver::imageSaveComplete, widget,
            &CBackgroundSaverProgressWidget::onImageSaveComplete);
    connect(widget, &CBackgroundSaverProgressWidget::cancelRequest, this,
            &CBackgroundSaver::cancelPendingTasks);

    if (!container->layout())
        new QHBoxLayout(container);
    container->layout()->setContentsMargins(0, 0, 0, 0);
    container->layout()->addWidget(widget);
}

bool CBackgroundSaver::startBackgroundServer()
{
    if (m_saver && m_saver->isClosing())
        m_saver->waitForEnd();
    if (m_saver)
        return true;
    m_saver = std::make_unique<CImageSaverProcess>();
    connect(m_saver.get(), &CImageSaverProcess::newCommandRecieved, this,
            &CBackgroundSaver::onNewCommandReceived);
    connect(m_saver.get(), &CImageSaverProcess::closed, this, &CBackgroundSaver::onDaemonClosed);
    if (!m_saver->start())
        m_saver.reset();
    return m_saver != nullptr;
}

bool CBackgroundSaver::process(const CFileProcessCommand &command)
{
    if (!startBackgroundServer())
        return false;
    m_saver->sendCommand(command);
    m_pending.append({command.inputFileName, command.outputFileName});
    if (m_progressWidget) {
        m_progressWidget->onFileAdded(QFileInfo(command.inputFileName));
        if (!m_processing)
            m_progressWidget->showSaverStarting();
    }
    emit backgroundProcessingStarted(1);
    m_processing = true;
    return true;
}

void CBackgroundSaver::waitForFile(const QString &path)
{
    const QString file = normalizedFilePath(path);
    const auto usesFile = [&](const PendingFile &pending) {
        return normalizedFilePath(pending.input) == file ||
               normalizedFilePath(pending.output) == file;
    };
    waitNonBlocking([&] { return std::ranges::none_of(m_pending, usesFile); }, true);
}

bool CBackgroundSaver::waitForPendingFiles()
{
    bool allSaved = true;
    QObject results;
    connect(this, &CBackgroundSaver::imageSaveCompleated, &results,
            [&](bool saved) { allSaved = allSaved && saved; });
    waitNonBlocking([this] { return !m_processing; }, true);
    return allSaved;
}

void CBackgroundSaver::cancelPendingTasks()
{
    if (m_saver)
        m_saver->sendCommand(CCancelPendingTasksCommand());
    if (m_progressWidget)
        m_progressWidget->markCanceled();
    reportPendingFiles(Canceled);
}

void CBackgroundSaver::closeDaemon()
{
    m_saver.reset();
    m_pending.clear();
    m_processing = false;
}

void CBackgroundSaver::crashDaemon()
{
    if (startBackgroundServer())
        m_saver->sendCommand(CCrashCommand());
}

void CBackgroundSaver::onNewCommandReceived(const CApplicationCommand &command)
{
    if (const auto *finished = std::get_if<CFileProcessingFinishedCommand>(&command))
        onFileFinished(*finished);
    else if (const auto *progress = std::get_if<CProcessingProgressCommand>(&command))
        onProgress(*progress);
    else if (const auto *started = std::get_if<CFileProcessingStartedCommand>(&command))
        emit imageSaveStarted(QFileInfo(started->inputFileName),
                              QFileInfo(started->outputFileName));
    else
        CHECK("CBackgroundSaver::onNewCommandReceived", false, "Not a command for this program");
}

void CBackgroundSaver::onFileFinished(const CFileProcessingFinishedCommand &report)
{
    const QFileInfo input(report.inputFileName);
    emit batchFileProcessed(report.outputFileName, report.errorCode == NoError);
    if (report.errorCode == NoError)
        emit imageSaveComplete(input, QFileInfo(report.outputFileName));
    else
        emit imageSaveError(input, report.errorCode);

    const auto pending = std::ranges::find(m_pending, report.inputFileName, &PendingFile::input);
    if (pending != m_pending.end())
        m_pending.erase(pending);
}

void CBackgroundSaver::onProgress(const CProcessingProgressCommand &report)
{
    if (report.totalCount == 0 && !m_pending.isEmpty())
        return; // the saver hadn't yet heard of the newest pictures
    const int processed = int(report.processedCount);
    const int total = int(report.totalCount);
    if (m_progressWidget)
        m_progressWidget->updateProgress(report.progressCount, processed, total);
    emit progressChanged(report.progressCount, processed, total);
    if (total == 0) {
        emit batchFinished();
        m_processing = false;
        emit backgroundProcessingFinished();
    }
}

void CBackgroundSaver::onDaemonClosed()
{
    m_saver.release()->deleteLater(); // which is telling us
    m_processing = false;
    emit backgroundProcessingFinished();
    emit batchFinished();
    reportPendingFiles(ProcessingError);
    if (m_progressWidget)
        m_progressWidget->updateProgress(0, 0, 0);
    emit progressChanged(0, 0, 0);
    checkCrashState();
}

void CBackgroundSaver::reportPendingFiles(SaveErrorCode error)
{
    for (const PendingFile &file : std::exchange(m_pending, {}))
        emit imageSaveError(QFileInfo(file.input), error);
}

void CBackgroundSaver::checkCrashState()
{
    const QString state = CCrashWatcher::takeStateOf(CrashFlags::ImageSaver);
    if (state == CrashFlags::Started)
        emit daemonTerminatedAbnormally("Hangout");
    else if (state == CrashFlags::Crashed)
        emit daemonTerminatedAbnormally("Crashed");
}

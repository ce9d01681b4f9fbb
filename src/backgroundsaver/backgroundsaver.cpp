#include "backgroundsaver.h"

#include "backgroundsaverprogresswidget.h"
#include "crash/crashwatcher.h"
#include "platform/silentshares.h"
#include "processing/writtenfiles.h"
#include "saver/savequeue.h"
#include "utils/applicationstate.h"
#include "utils/excludeuserinput.h"
#include "utils/filehelpers.h"
#include "utils/log.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QKeySequence>
#include <QShortcutEvent>
#include <QWindow>

#include <algorithm>

using namespace ApplicationCommand;
using namespace JUV_NAMESPACE;
using BackgroundProcessing::SaveQueue;

namespace {

/// Blocks user input, except in the progress strip and to quit the program.
class OnlyGivingUp : public CExcludeUserInpuEventsFilter
{
public:
    /// A window that is closing already can't be closed again. Then the function is called instead.
    explicit OnlyGivingUp(const QWidget *strip, std::function<void()> onClose = {})
        : CExcludeUserInpuEventsFilter(QCoreApplication::instance()),
          m_strip(strip),
          m_onClose(std::move(onClose))
    {
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (isClosing(*watched, *event)) {
            if (!m_onClose)
                return false;
            event->ignore();
            m_onClose();
            return true;
        }
        const QWidget *const popup = QApplication::activePopupWidget(); // the list of errors
        const bool isAllowed = watched->isWindowType() ||               // which only passes it on
                               isWithin(m_strip, *watched) || isWithin(popup, *watched);
        return !isAllowed && CExcludeUserInpuEventsFilter::eventFilter(watched, event);
    }

private:
    bool isClosing(const QObject &watched, const QEvent &event) const
    {
        if (event.type() == QEvent::Shortcut)
            return QKeySequence::keyBindings(QKeySequence::Quit)
                .contains(static_cast<const QShortcutEvent &>(event).key());
        const QWidget *const window = m_strip ? m_strip->window() : nullptr;
        return event.type() == QEvent::Close && window &&
               (&watched == window || &watched == window->windowHandle());
    }
    static bool isWithin(const QWidget *widget, const QObject &part)
    {
        for (const QObject *object = &part; object && widget; object = object->parent()) {
            if (object == widget)
                return true;
        }
        return false;
    }

    const QPointer<const QWidget> m_strip;
    const std::function<void()> m_onClose;
};

} // namespace

CBackgroundSaver::CBackgroundSaver()
{
    connect(&m_answerTimer, &QTimer::timeout, this, &CBackgroundSaver::onSilence);
    // Connected first, to emit this before the strip and the main window get the result.
    connect(this, &CBackgroundSaver::imageSaveComplete, this,
            [this] { emit imageSaveCompleated(true); });
    connect(this, &CBackgroundSaver::imageSaveError, this,
            [this] { emit imageSaveCompleated(false); });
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
    connect(this, &CBackgroundSaver::progressChanged, widget,
            &CBackgroundSaverProgressWidget::updateProgress);
    connect(widget, &CBackgroundSaverProgressWidget::cancelRequest, this,
            &CBackgroundSaver::cancelPendingTasks);
    connect(widget, &CBackgroundSaverProgressWidget::saveAgainRequest, this,
            &CBackgroundSaver::add);

    if (!container->layout())
        new QHBoxLayout(container);
    container->layout()->setContentsMargins(0, 0, 0, 0);
    container->layout()->addWidget(widget);
}

QList<PendingFile> CBackgroundSaver::failedFiles() const
{
    return m_progressWidget ? m_progressWidget->failedFiles() : QList<PendingFile>();
}

bool CBackgroundSaver::process(const CFileProcessCommand &command)
{
    add(PendingFile(command));
    return true;
}

void CBackgroundSaver::add(const PendingFile &file)
{
    m_pending.append(file);
    handOver(file);
    if (m_progressWidget) {
        m_progressWidget->onFileAdded(file);
        if (!m_processing)
            m_progressWidget->showSaverStarting();
    }
    emit backgroundProcessingStarted(1);
    m_processing = true;
}

void CBackgroundSaver::handOver(const PendingFile &file)
{
    if (m_ownQueue && m_ownQueue->isIdle())
        m_ownQueue.reset(); // the saver gets another chance
    if (m_ownQueue)
        return m_ownQueue->addTask(file.command());
    sendToSaver(file.command());
}

void CBackgroundSaver::sendToSaver(const CApplicationCommand &command)
{
    if (m_saver && (m_saver->sendCommand(command) || m_pending.size() > 1))
        return; // if it is ending with other pictures, it will report that
    if (m_saver) {
        m_saver->leave();
        m_saver.release()->deleteLater();
    }
    m_saver = std::make_unique<CImageSaverProcess>();
    connect(m_saver.get(), &CImageSaverProcess::newCommandRecieved, this,
            &CBackgroundSaver::onNewCommandReceived);
    connect(m_saver.get(), &CImageSaverProcess::closed, this, &CBackgroundSaver::onDaemonClosed);
    m_saver->sendCommand(command);
    m_saver->start();
}

void CBackgroundSaver::saveByOurselves()
{
    writeLog('W', "CBackgroundSaver::saveByOurselves", "There is no saver for waiting pictures");
    m_ownQueue = std::make_unique<SaveQueue>();
    // Its reports arrive like those of the saver, never during a call to it.
    connect(m_ownQueue.get(), &SaveQueue::reported, this, &CBackgroundSaver::onNewCommandReceived,
            Qt::QueuedConnection);
    for (const PendingFile &file : m_pending)
        m_ownQueue->addTask(file.command());
}

bool CBackgroundSaver::isReading(const QString &path) const
{
    return std::ranges::any_of(m_pending, [&path](const PendingFile &file) {
        return mayTouch(file.input()) && file.isMadeFrom(path);
    });
}

bool CBackgroundSaver::isWriting(const QString &path) const
{
    return std::ranges::any_of(m_pending, [&, written = normalizedFilePath(path)](auto &file) {
        return normalizedFilePath(file.output()) == written;
    });
}

bool CBackgroundSaver::isStuck() const
{
    return std::ranges::all_of(m_pending, [](const PendingFile &file) {
        return isSilent(file.input()) || isSilent(file.output());
    });
}

void CBackgroundSaver::wait(const ICustomWaitPredicate &predicate)
{
    const OnlyGivingUp filter(m_progressWidget);
    waitNonBlocking(predicate, false);
}

void CBackgroundSaver::waitToClose(const ICustomWaitPredicate &predicate)
{
    m_isWaitingToClose = true;
    const OnlyGivingUp filter(m_progressWidget, [this] { stopWaiting(); });
    waitNonBlocking([&] { return !m_isWaitingToClose || predicate(); }, false);
    m_isWaitingToClose = false;
}

void CBackgroundSaver::cancelPendingTasks()
{
    if (m_saver)
        m_saver->sendCommand(CCancelPendingTasksCommand());
    if (m_ownQueue)
        m_ownQueue->clear();
    if (m_processing)
        m_answerTimer.start();
    if (m_progressWidget)
        m_progressWidget->markCanceled();
    reportPendingFiles(Canceled);
}

// Work that doesn't stop, as in a network folder that is gone, must not hold up anything else.
void CBackgroundSaver::onSilence()
{
    writeLog('W', "CBackgroundSaver::onSilence", "The saver hangs and is left alone");
    if (m_saver)
        m_saver->leave();
    m_saver.reset();
    leaveOwnQueue(0);
    if (m_pending.isEmpty())
        return endBatch();
    for (const PendingFile &file : QList(m_pending))
        handOver(file);
}

void CBackgroundSaver::leaveOwnQueue(int patience)
{
    if (!m_ownQueue)
        return;
    m_ownQueue->disconnect(this);
    m_ownQueue->clear();
    if (m_ownQueue->waitForDone(patience))
        m_ownQueue.reset();
    else
        (void)m_ownQueue.release(); // its end would wait for ever
}

void CBackgroundSaver::closeDaemon()
{
    constexpr int kUntilItStops = 3000;
    m_answerTimer.stop();
    m_saver.reset();
    leaveOwnQueue(kUntilItStops);
    m_pending.clear();
    m_processing = false;
}

void CBackgroundSaver::crashDaemon()
{
    sendToSaver(CCrashCommand());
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
    std::optional<PendingFile> file;
    const auto pending = std::ranges::find_if(m_pending, [&report](const PendingFile &one) {
        return one.input() == report.inputFileName && one.output() == report.outputFileName;
    });
    if (pending != m_pending.end())
        file = m_pending.takeAt(pending - m_pending.begin());

    if (report.written)
        Processing::noteWritten(report.inputFileName, report.outputFileName, *report.written);
    emit batchFileProcessed(report.outputFileName, report.errorCode == NoError);
    const QFileInfo input(report.inputFileName);
    if (report.errorCode != NoError && file)
        return reportError(*file, report.errorCode);
    if (report.errorCode != NoError)
        return emit imageSaveError(input, report.errorCode); // it was cancelled before
    if (file && m_progressWidget)
        m_progressWidget->onImageSaveComplete(*file);
    if (file)
        emit processed(file->command(), true);
    emit imageSaveComplete(input, QFileInfo(report.outputFileName));
}

void CBackgroundSaver::onProgress(const CProcessingProgressCommand &report)
{
    if (report.totalCount == 0)
        m_answerTimer.stop();
    if (report.totalCount == 0 && !m_pending.isEmpty())
        return; // what was cancelled has ended before the newest pictures
    if (report.totalCount == 0)
        return endBatch();
    emit progressChanged(report.progressCount, int(report.processedCount), int(report.totalCount));
}

void CBackgroundSaver::endBatch()
{
    emit progressChanged(0, 0, 0);
    emit batchFinished();
    m_processing = false;
    emit backgroundProcessingFinished();
}

void CBackgroundSaver::onDaemonClosed(CImageSaverProcess::End end)
{
    using End = CImageSaverProcess::End;
    m_saver.release()->deleteLater(); // which is emitting the signal
    m_answerTimer.stop();
    if (end != End::Crashed && !m_pending.isEmpty())
        return saveByOurselves();
    m_processing = false;
    emit backgroundProcessingFinished();
    emit batchFinished();
    reportPendingFiles(ProcessingError);
    emit progressChanged(0, 0, 0);
    if (end != End::Finished)
        checkCrashState();
}

void CBackgroundSaver::reportError(const PendingFile &file, SaveErrorCode error)
{
    const bool isOutdated = std::ranges::any_of(
        m_pending, [&file](const PendingFile &newer) { return newer.hasSameFiles(file); });
    if (m_progressWidget && !isOutdated) // or "Save again" would replace the newer copy
        m_progressWidget->onImageSaveError(file, error);
    emit processed(file.command(), false);
    emit imageSaveError(QFileInfo(file.input()), error);
}

void CBackgroundSaver::reportPendingFiles(SaveErrorCode error)
{
    for (const PendingFile &file : std::exchange(m_pending, {}))
        reportError(file, error);
}

void CBackgroundSaver::checkCrashState()
{
    const QString state = CCrashWatcher::takeStateOf(CrashFlags::ImageSaver);
    if (state == CrashFlags::Started)
        emit daemonTerminatedAbnormally("Hangout");
    else if (state == CrashFlags::Crashed)
        emit daemonTerminatedAbnormally("Crashed");
}

#include "savequeue.h"

#include "filechecks.h"
#include "imageprocessing.h"
#include "processing/basetask.h"
#include "processing/saving.h"
#include "sourcefiles.h"

#include <atomic>

using namespace ApplicationCommand;
using namespace std::chrono_literals;

namespace BackgroundProcessing {

struct SaveQueue::Task : public Juv::Testable
{
    explicit Task(const CFileProcessCommand &command) : command(command), files(command) {}
    bool Test() const override { return isCancelled; }

    const CFileProcessCommand command;
    const SourceFiles files;
    std::atomic<bool> isCancelled = false;
    Juv::Progress progress{this};
};

SaveQueue::SaveQueue()
{
    m_thread.setMaxThreadCount(1);
    m_progressTimer.setInterval(200ms);
    connect(&m_progressTimer, &QTimer::timeout, this,
            [this] { tellProgress(m_running->progress.ProgressValue() * 100); });
}

SaveQueue::~SaveQueue()
{
    if (m_running)
        m_running->isCancelled = true;
}

void SaveQueue::addTask(const CFileProcessCommand &command)
{
    m_waiting.push_back(std::make_shared<Task>(command));
    ++m_totalFilesCount;
    if (!m_running && m_waiting.size() == 1)
        QMetaObject::invokeMethod(this, &SaveQueue::processNextImage, Qt::QueuedConnection);
}

void SaveQueue::clear()
{
    m_waiting.clear();
    m_totalFilesCount = 0;
    if (m_running)
        m_running->isCancelled = true;
    else
        tellEmpty();
}

void SaveQueue::processNextImage()
{
    if (m_running)
        return;
    if (m_waiting.empty())
        return tellEmpty();
    m_running = m_waiting.front();
    m_waiting.pop_front();
    m_progressTimer.start();
    m_thread.start([this, task = m_running] {
        CFileProcessingFinishedCommand finished{task->command.inputFileName,
                                                task->command.outputFileName, ProcessingError};
        runGuarded("SaveQueue", [&] { finished = process(*task); });
        QMetaObject::invokeMethod(this, [this, finished] { finish(finished); });
    });
}

// On the thread, also the look at the files: a folder in a network may take for ever to answer.
CFileProcessingFinishedCommand SaveQueue::process(Task &task)
{
    const CFileProcessCommand &command = task.command;
    const QString &input = command.inputFileName;
    const QString &output = command.outputFileName;
    const SaveErrorCode error =
        command.dictionary
            ? checkFiles(task.files.picture(), output,
                         Processing::replaceableFile(input, output,
                                                     command.replaced.value_or(Juv::FileStamp())))
            : ProcessingError;
    QMetaObject::invokeMethod(this, [=, this] {
        if (error == NoError && !m_running->isCancelled)
            emit reported(CFileProcessingStartedCommand{input, output});
        tellProgress(0);
    });
    if (error == NoError)
        return processImage(command, task.files, task.progress);
    const bool hasOutput =
        error != InputNotFound && error != NoSpaceLeft && error != FolderNotFound;
    return {input, hasOutput ? output : QString(), error};
}

void SaveQueue::finish(const CFileProcessingFinishedCommand &report)
{
    m_progressTimer.stop();
    if (!std::exchange(m_running, nullptr)->isCancelled)
        emit reported(report);
    processNextImage();
}

void SaveQueue::tellProgress(double ofPicture)
{
    if (m_running->isCancelled)
        return;
    emit reported(CProcessingProgressCommand{
        ofPicture, m_totalFilesCount - qsizetype(m_waiting.size()) - 1, m_totalFilesCount});
}

void SaveQueue::tellEmpty()
{
    m_totalFilesCount = 0;
    emit reported(CProcessingProgressCommand());
}

} // namespace BackgroundProcessing

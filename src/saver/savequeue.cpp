#include "savequeue.h"

#include "filechecks.h"
#include "imageprocessing.h"

#include <QFile>

#include <atomic>

using namespace ApplicationCommand;
using namespace std::chrono_literals;

namespace BackgroundProcessing {

struct SaveQueue::Task : public Juv::Testable
{
    explicit Task(const CFileProcessCommand &command)
        : command(command), outputExisted(QFile::exists(command.outputFileName))
    {
    }
    bool Test() const override { return isCancelled; }

    const CFileProcessCommand command;
    const bool outputExisted;
    std::atomic<bool> isCancelled = false;
    Juv::Progress progress{this};
};

SaveQueue::SaveQueue()
{
    m_thread.setMaxThreadCount(1);
    m_progressTimer.setInterval(200ms);
    connect(&m_progressTimer, &QTimer::timeout, this, &SaveQueue::tellProgress);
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
    if (m_running)
        m_running->isCancelled = true;
    tellEmpty();
}

void SaveQueue::processNextImage()
{
    if (m_running)
        return;
    if (m_waiting.empty())
        return tellEmpty();
    const std::shared_ptr<Task> task = m_waiting.front();
    m_waiting.pop_front();

    const CFileProcessCommand &command = task->command;
    const SaveErrorCode error =
        command.dictionary
            ? checkFiles(command.inputFileName, command.outputFileName, task->outputExisted)
            : ProcessingError;
    if (error == NoError)
        start(task);
    emit progressChanged(0, m_totalFilesCount - qsizetype(m_waiting.size()) - 1, m_totalFilesCount);
    if (error == NoError)
        return;
    const bool hasOutput =
        error != InputNotFound && error != NoSpaceLeft && error != FolderNotFound;
    emit fileProcessed(command.inputFileName, hasOutput ? command.outputFileName : QString(),
                       error);
    QMetaObject::invokeMethod(this, &SaveQueue::processNextImage, Qt::QueuedConnection);
}

void SaveQueue::start(std::shared_ptr<Task> task)
{
    m_running = task;
    emit processingStarted(task->command.inputFileName, task->command.outputFileName);
    m_progressTimer.start();
    m_thread.start([this, task] {
        const SaveErrorCode error = processImage(task->command, task->progress);
        QMetaObject::invokeMethod(this, [this, error] { finish(error); });
    });
}

void SaveQueue::finish(SaveErrorCode error)
{
    m_progressTimer.stop();
    const std::shared_ptr<Task> task = std::exchange(m_running, nullptr);
    if (!task->isCancelled)
        emit fileProcessed(task->command.inputFileName, task->command.outputFileName, error);
    processNextImage();
}

void SaveQueue::tellProgress()
{
    if (!m_running->isCancelled)
        emit progressChanged(m_running->progress.ProgressValue() * 100,
                             m_totalFilesCount - qsizetype(m_waiting.size()) - 1,
                             m_totalFilesCount);
}

void SaveQueue::tellEmpty()
{
    m_totalFilesCount = 0;
    emit progressChanged(0, 0, 0);
}

} // namespace BackgroundProcessing

#include "savequeue.h"

#include "filechecks.h"
#include "imageprocessing.h"
#include "platform/volumes.h"
#include "processing/basetask.h"
#include "processing/writtenfiles.h"
#include "sourcefiles.h"

#include <QSet>

#include <algorithm>
#include <atomic>

using namespace ApplicationCommand;
using namespace std::chrono_literals;

namespace BackgroundProcessing {

/// What a copy needs for itself while it is made: its file, and the shares that it is read from and
/// written to, or that have the original. Copies without a share have the empty name in common, so
/// they wait for each other.
static QSet<QString> placesOf(const CFileProcessCommand &command)
{
    QSet<QString> shares{shareOf(command.inputFileName), shareOf(command.outputFileName),
                         shareOf(command.originalExifFileName)};
    if (shares.size() > 1)
        shares.remove({});
    return shares << command.outputFileName;
}

struct SaveQueue::Task : public Juv::Testable
{
    explicit Task(const CFileProcessCommand &command)
        : command(command), places(placesOf(command)), files(command)
    {
    }
    bool Test() const override { return isCancelled; }

    const CFileProcessCommand command;
    const QSet<QString> places;
    const SourceFiles files;
    std::atomic<bool> isCancelled = false;
    Juv::Progress progress{this};
};

SaveQueue::SaveQueue()
{
    m_threads.setMaxThreadCount(100); // most may hang
    m_progressTimer.setInterval(200ms);
    connect(&m_progressTimer, &QTimer::timeout, this,
            [this] { reportProgress(m_running.back()->progress.ProgressValue() * 100); });
}

SaveQueue::~SaveQueue()
{
    cancelRunning();
}

void SaveQueue::addTask(const CFileProcessCommand &command)
{
    m_waiting.push_back(std::make_shared<Task>(command));
    ++m_totalFilesCount;
    QMetaObject::invokeMethod(this, &SaveQueue::startWaitingTasks, Qt::QueuedConnection);
}

void SaveQueue::clear()
{
    m_waiting.clear();
    m_totalFilesCount = 0;
    cancelRunning();
    if (m_running.empty())
        reportEmpty();
}

void SaveQueue::cancelRunning()
{
    for (const TaskPtr &task : m_running)
        task->isCancelled = true;
}

void SaveQueue::startWaitingTasks()
{
    if (isIdle())
        return reportEmpty();
    std::vector<TaskPtr> earlier = m_running;
    for (const TaskPtr &task : std::exchange(m_waiting, {})) {
        const bool mustWait = std::ranges::any_of(earlier, [&task](const TaskPtr &first) {
            return first->places.intersects(task->places);
        });
        earlier.push_back(task);
        if (mustWait)
            m_waiting.push_back(task);
        else
            begin(task);
    }
}

void SaveQueue::begin(const TaskPtr &task)
{
    m_running.push_back(task);
    m_progressTimer.start();
    m_threads.start([this, task] {
        CFileProcessingFinishedCommand finished{task->command.inputFileName,
                                                task->command.outputFileName, ProcessingError};
        runGuarded("SaveQueue", [&] { finished = process(task); });
        QMetaObject::invokeMethod(this, [this, task, finished] { finish(task, finished); });
    });
}

// The files are also checked on the thread, as a folder in a network may never answer.
CFileProcessingFinishedCommand SaveQueue::process(const TaskPtr &task)
{
    const CFileProcessCommand &command = task->command;
    const QString &input = command.inputFileName;
    const QString &output = command.outputFileName;
    const SaveErrorCode error =
        command.dictionary
            ? checkFiles(task->files.picture(), output,
                         Processing::replaceableFile(input, output,
                                                     command.replaced.value_or(Juv::FileStamp())))
            : ProcessingError;
    QMetaObject::invokeMethod(this, [=, this] {
        if (error == NoError && !task->isCancelled)
            emit reported(CFileProcessingStartedCommand{input, output});
        reportProgress(0);
    });
    if (error == NoError)
        return processImage(command, task->files, task->progress);
    return {input, output, error};
}

void SaveQueue::finish(const TaskPtr &task, const CFileProcessingFinishedCommand &report)
{
    std::erase(m_running, task);
    if (m_running.empty())
        m_progressTimer.stop();
    if (!task->isCancelled)
        emit reported(report);
    else if (!isIdle() && std::ranges::none_of(m_running, &Task::Test))
        emit reported(CProcessingProgressCommand()); // whoever cancelled it waits for its end
    startWaitingTasks();
}

void SaveQueue::reportProgress(double ofPicture)
{
    const qsizetype inWork =
        std::ranges::count_if(m_running, [](const TaskPtr &task) { return !task->isCancelled; });
    if (inWork == 0)
        return;
    emit reported(CProcessingProgressCommand{
        ofPicture, m_totalFilesCount - qsizetype(m_waiting.size()) - inWork, m_totalFilesCount});
}

void SaveQueue::reportEmpty()
{
    m_totalFilesCount = 0;
    emit reported(CProcessingProgressCommand());
}

} // namespace BackgroundProcessing

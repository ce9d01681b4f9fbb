#include "savequeue.h"

#include "filechecks.h"
#include "imageprocessing.h"
#include "sourcefiles.h"

#include <QFile>

#include <atomic>

using namespace ApplicationCommand;
using namespace std::chrono_literals;

namespace BackgroundProcessing {

struct SaveQueue::Task : public Juv::Testable
{
    explicit Task(const CFileProcessCommand &command)
        : command(command),
          files(command),
          outputExisted(!command.mustBeNew && QFile::exists(command.outputFileName))
    {
    }
    bool Test() const override { return isCancelled; }

    const CFileProcessCommand command;
    const SourceFiles files;
    const bool outputExisted;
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
        const auto finished = process(*task);
        QMetaObject::invokeMethod(this, [this, finished] { finish(finished); });
    });
}

// The older of two copies of one name may have been written since the newer was asked for. Those of
// another picture stay: nobody has agreed to lose them.
bool SaveQueue::mayReplaceOutput(const Task &task) const
{
    const QString &output = task.command.outputFileName;
    return task.outputExisted || m_written.value({task.command.inputFileName, output}) ==
                                     Juv::StampOf(output.toStdString());
}

// On the thread, also the look at the files: a folder in a network may take for ever to answer.
CFileProcessingFinishedCommand SaveQueue::process(Task &task)
{
    const CFileProcessCommand &command = task.command;
    const QString &input = command.inputFileName;
    const QString &output = command.outputFileName;
    const SaveErrorCode error =
        command.dictionary ? checkFiles(task.files.picture(), output, mayReplaceOutput(task))
                           : ProcessingError;
    QMetaObject::invokeMethod(this, [=, this] {
        if (error == NoError && !m_running->isCancelled)
            emit reported(CFileProcessingStartedCommand{input, output});
        tellProgress(0);
    });
    if (error == NoError) {
        const SaveErrorCode result = processImage(command, task.files, task.progress);
        if (result == NoError)
            m_written[{input, output}] = Juv::StampOf(output.toStdString());
        return {input, output, result, !task.outputExisted};
    }
    const bool hasOutput =
        error != InputNotFound && error != NoSpaceLeft && error != FolderNotFound;
    return {input, hasOutput ? output : QString(), error, !task.outputExisted};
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

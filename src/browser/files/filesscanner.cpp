#include "filesscanner.h"

#include "fileitem.h"
#include "utils/singleshottimer.h"

#include <QHash>
#include <QThreadPool>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <vector>

namespace {

constexpr qint64 kSmallestPicture = 748; // bytes
constexpr int kPauseBetweenLooks = 50;   // milliseconds
constexpr int kMostLooks = 1200;
constexpr int kMostThreads = 1000; // few of them work, but others may hang

struct Source
{
    std::shared_ptr<IFilesSource> files;
    FilesScannerOptions options;
    std::stop_token stopped;
};

struct ScheduledFile
{
    QString path; // no QFileInfo: copies of one share what they cache, without a lock
    FilesScannerOptions options;
    std::stop_token stopped;
    qint64 size = 0; // when it was last looked at
    int looks = 0;
    bool isInProcess = false;
    bool isReportedAgain = false; // while it was in process
};

/// Whether a file that others may still write is complete.
bool isComplete(ScheduledFile &file)
{
    const qint64 size = QFileInfo(file.path).size();
    const bool isSteady = file.looks == 0 || size == file.size;
    file.size = size;
    return isSteady && size >= kSmallestPicture;
}

} // namespace

struct CFilesScanner::Private
{
    Private(CFilesScanner *scanner, IFileItemReceiverInterface &filesReceiver)
        : q(scanner), receiver(filesReceiver)
    {
    }

    CFilesScanner *const q;
    IFileItemReceiverInterface &receiver;
    bool isScanning = false;
    SingleshotTimer nextLook{kPauseBetweenLooks};

    mutable std::mutex mutex; // guards what follows
    std::stop_source run;     // for all sources added since the last stop
    std::vector<Source> sources;
    QHash<QString, ScheduledFile> files; // by the keys of their paths
    std::deque<QString> waiting;
    std::vector<QString> incomplete;
    int workers = 0; // of this run: those of others end, or hang on a disk that is gone
    bool isPaused = false;
    std::condition_variable resumed;

    QThreadPool threads;

    // On the interface's thread.
    void onWorkersDone();
    void lookAgain();

    // On the threads of the pool.
    void work(const std::stop_token &stopped);
    bool mayGoOn(const std::stop_token &stopped);
    bool workOnFile(const std::stop_token &stopped);
    bool workOnSource(const std::stop_token &stopped);
    void schedule(const QFileInfo &info, const Source &source);
    bool handOver(ScheduledFile &file) const;

    // With the lock held.
    void addWorker();
    void finish(const QString &key, const ScheduledFile &taken, bool isDone);
};

void CFilesScanner::Private::addWorker()
{
    if (workers >= QThread::idealThreadCount())
        return;
    ++workers;
    threads.start([this, stopped = run.get_token()] { work(stopped); });
}

void CFilesScanner::Private::work(const std::stop_token &stopped)
{
    while (mayGoOn(stopped)) {
        if (workOnFile(stopped) || workOnSource(stopped))
            continue;
        const std::lock_guard lock(mutex);
        if (stopped.stop_requested())
            return;
        if (!waiting.empty() || !sources.empty())
            continue;
        if (--workers == 0)
            QMetaObject::invokeMethod(
                q, [this] { onWorkersDone(); }, Qt::QueuedConnection);
        return;
    }
}

/// Waits for the end of a pause.
bool CFilesScanner::Private::mayGoOn(const std::stop_token &stopped)
{
    std::unique_lock lock(mutex);
    resumed.wait(lock, [this] { return !isPaused; });
    return !stopped.stop_requested();
}

bool CFilesScanner::Private::workOnFile(const std::stop_token &stopped)
{
    QString key;
    ScheduledFile taken;
    {
        const std::lock_guard lock(mutex);
        if (stopped.stop_requested() || waiting.empty())
            return false;
        key = waiting.front();
        waiting.pop_front();
        const auto file = files.find(key);
        if (file == files.end() || file->isInProcess)
            return true; // it was forgotten meanwhile
        file->isInProcess = true;
        taken = *file;
    }
    const bool isDone = handOver(taken);
    const std::lock_guard lock(mutex);
    finish(key, taken, isDone);
    return true;
}

/// False when the file has to be looked at again.
bool CFilesScanner::Private::handOver(ScheduledFile &file) const
{
    const QFileInfo info(file.path);
    if (!file.options.testFlag(WaitForCompleteFile)) {
        receiver.receiveFile(info, file.stopped);
        return true;
    }
    if (!receiver.acceptsName(info) || !info.exists())
        return true;
    if (isComplete(file) && receiver.receiveFile(info, file.stopped))
        return true;
    return ++file.looks >= kMostLooks;
}

void CFilesScanner::Private::finish(const QString &key, const ScheduledFile &taken, bool isDone)
{
    const auto file = files.find(key);
    if (taken.stopped.stop_requested() || file == files.end() || !file->isInProcess)
        return;
    if (file->isReportedAgain) {
        file->isInProcess = file->isReportedAgain = false;
        waiting.push_back(key);
    } else if (isDone) {
        files.erase(file);
    } else {
        *file = taken;
        file->isInProcess = false;
        incomplete.push_back(key);
    }
}

bool CFilesScanner::Private::workOnSource(const std::stop_token &stopped)
{
    Source source;
    {
        const std::lock_guard lock(mutex);
        if (stopped.stop_requested() || sources.empty())
            return false;
        source = std::move(sources.back());
        sources.pop_back();
    }
    while (mayGoOn(stopped)) {
        const std::optional<QFileInfo> info = source.files->next();
        if (!info)
            break;
        if (source.options.testFlag(WaitForCompleteFile) || info->size() > 0)
            schedule(*info, source);
    }
    return true;
}

void CFilesScanner::Private::schedule(const QFileInfo &info, const Source &source)
{
    const QString key = pathKeyOf(info);
    const std::lock_guard lock(mutex);
    if (source.stopped.stop_requested())
        return;
    if (const auto file = files.find(key); file != files.end()) {
        file->isReportedAgain = file->isInProcess;
        return;
    }
    files.insert(key, {info.filePath(), source.options, source.stopped});
    waiting.push_back(key);
    addWorker();
}

void CFilesScanner::Private::onWorkersDone()
{
    bool hasIncomplete = false;
    {
        const std::lock_guard lock(mutex);
        if (workers > 0)
            return; // there is new work
        hasIncomplete = !incomplete.empty();
    }
    if (hasIncomplete)
        nextLook.start();
    if (std::exchange(isScanning, false))
        emit q->scanningFinished();
}

void CFilesScanner::Private::lookAgain()
{
    const std::lock_guard lock(mutex);
    for (const QString &key : std::exchange(incomplete, {})) {
        waiting.push_back(key);
        addWorker();
    }
}

CFilesScanner::CFilesScanner(IFileItemReceiverInterface &receiver) : d(new Private(this, receiver))
{
    d->threads.setObjectName("FilesScanner");
    d->threads.setMaxThreadCount(kMostThreads);
    connect(&d->nextLook, &QTimer::timeout, this, [this] { d->lookAgain(); });
}

CFilesScanner::~CFilesScanner()
{
    const QSignalBlocker silent(this);
    stop();
    d->threads.waitForDone();
}

void CFilesScanner::addSource(std::unique_ptr<IFilesSource> source, FilesScannerOptions options)
{
    if (!source)
        return;
    if (!std::exchange(d->isScanning, true))
        emit scanningStarted();
    const std::lock_guard lock(d->mutex);
    d->sources.push_back({std::move(source), options, d->run.get_token()});
    d->addWorker();
}

void CFilesScanner::stop()
{
    {
        const std::lock_guard lock(d->mutex);
        d->run.request_stop();
        d->run = std::stop_source();
        d->workers = 0;
        d->sources.clear();
        d->files.clear();
        d->waiting.clear();
        d->incomplete.clear();
    }
    setPaused(false);
    d->nextLook.stop();
    if (std::exchange(d->isScanning, false))
        emit scanningFinished();
}

void CFilesScanner::setPaused(bool isPaused)
{
    const std::lock_guard lock(d->mutex);
    d->isPaused = isPaused;
    d->resumed.notify_all();
}

bool CFilesScanner::isScanning() const
{
    return d->isScanning;
}

bool CFilesScanner::isFileScheduled(const QFileInfo &file) const
{
    const QString key = pathKeyOf(file);
    const std::lock_guard lock(d->mutex);
    return d->files.contains(key);
}

void CFilesScanner::forgetFile(const QFileInfo &file)
{
    const QString key = pathKeyOf(file);
    const std::lock_guard lock(d->mutex);
    d->files.remove(key);
}

#include "thumbnailloader.h"

#include "imageloadertask.h"
#include "platform/threadname.h"

#include <algorithm>

ThumbnailLoader::ThumbnailLoader()
{
    qRegisterMetaType<CImageLoaderResult>();
    CImageLoaderTask::registerStoredTypes();
    m_threads.setMaxThreadCount(1000); // few of them work, but others may hang
}

ThumbnailLoader::~ThumbnailLoader()
{
    stop();
}

void ThumbnailLoader::load(const ThumbnailSource &source, Level level)
{
    std::unique_ptr<CImageLoaderTask> task;
    if (level == PreviewLevel)
        task = std::make_unique<CExifImageLoaderTask>(source, *this);
    else
        task = std::make_unique<CHiResImageLoaderTask>(source, *this);

    const std::lock_guard lock(m_mutex);
    m_waiting[level].push_back(std::move(task));
    // One core stays free for the interface.
    if (m_workers >= std::max(1, QThread::idealThreadCount() - 1))
        return;
    ++m_workers;
    m_threads.start([this, generation = m_generation] { runTasks(generation); });
}

void ThumbnailLoader::runTasks(int generation)
{
    setCurrentThreadNameDebug("Thumbnails");
    std::unique_lock lock(m_mutex);
    while (generation == m_generation) {
        const Level level = m_waiting[PreviewLevel].empty() ? RenderedLevel : PreviewLevel;
        if (m_waiting[level].empty()) {
            --m_workers;
            return;
        }
        const std::unique_ptr<CImageLoaderTask> task = std::move(m_waiting[level].front());
        m_waiting[level].pop_front();
        m_running[level].push_back(task.get());

        lock.unlock();
        runGuarded(task->id(), [&task] {
            Juv::Progress progress(task.get());
            task->run(progress);
        });
        lock.lock();
        std::erase(m_running[level], task.get());
    }
}

QStringList ThumbnailLoader::dropWaiting(Level level, const KeyPredicate &selects)
{
    QStringList keys;
    const std::lock_guard lock(m_mutex);
    std::erase_if(m_waiting[level], [&](const auto &task) {
        const bool isSelected = !selects || selects(task->id());
        if (isSelected)
            keys += task->id();
        return isSelected;
    });
    return keys;
}

void ThumbnailLoader::cancelRunning(Level level, const KeyPredicate &selects)
{
    const std::lock_guard lock(m_mutex);
    for (CImageLoaderTask *const task : m_running[level]) {
        if (!selects || selects(task->id()))
            task->setCancelFlag();
    }
}

void ThumbnailLoader::startAfresh()
{
    for (const Level level : {PreviewLevel, RenderedLevel}) {
        dropWaiting(level);
        cancelRunning(level);
    }
    const std::lock_guard lock(m_mutex);
    ++m_generation;
    m_workers = 0;
}

void ThumbnailLoader::stop()
{
    startAfresh();
    m_threads.waitForDone();
}

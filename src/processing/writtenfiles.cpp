#include "writtenfiles.h"

#include "platform/silentshares.h"

#include <QHash>
#include <QStringList>

#include <algorithm>
#include <condition_variable>
#include <mutex>

namespace Processing {

namespace {

struct WrittenFiles
{
    struct File
    {
        QString picture;
        Juv::FileStamp stamp;
    };
    std::mutex mutex; // guards what follows
    std::condition_variable closed;
    QHash<QString, File> newest; // by path
    QStringList open;            // that are being written
};

WrittenFiles &writtenFiles()
{
    static auto *const s_files = new WrittenFiles; // a thread may hang while the program ends
    return *s_files;
}

} // namespace

BeingWritten::BeingWritten(const QString &path) : m_path(path)
{
    const std::lock_guard lock(writtenFiles().mutex);
    writtenFiles().open.append(path);
}

BeingWritten::~BeingWritten()
{
    const std::lock_guard lock(writtenFiles().mutex);
    writtenFiles().open.removeOne(m_path);
    writtenFiles().closed.notify_all();
}

bool isWriting()
{
    std::unique_lock lock(writtenFiles().mutex);
    const QStringList paths = writtenFiles().open;
    lock.unlock();
    return !std::all_of(paths.begin(), paths.end(), isSilent);
}

void awaitWriting(const QString &path)
{
    WrittenFiles &files = writtenFiles();
    std::unique_lock lock(files.mutex);
    files.closed.wait(lock, [&] { return !files.open.contains(path); });
}

void noteWritten(const QString &picture, const QString &path, const Juv::FileStamp &file)
{
    const std::lock_guard lock(writtenFiles().mutex);
    writtenFiles().newest[path] = {picture, file};
}

Juv::FileStamp replaceableFile(const QString &picture, const QString &path,
                               const Juv::FileStamp &chosen)
{
    const Juv::FileStamp present = Juv::StampOf(path.toStdString());
    if (!Juv::HasNewContent(path.toStdString(), chosen))
        return present;
    const std::lock_guard lock(writtenFiles().mutex);
    const WrittenFiles::File ours = writtenFiles().newest.value(path);
    const bool isAgreed = chosen.size >= 0 || ours.picture == picture;
    return isAgreed && ours.stamp == present ? present : chosen;
}

} // namespace Processing

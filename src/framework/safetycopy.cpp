#include "safetycopy.h"

#include "descriptor.h"
#include "imagejob.h"
#include "leftovers.h"
#include "streams.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <thread>

#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

namespace Juv {

namespace fs = std::filesystem;

namespace {

constexpr const char *kTargetLink = "saved as"; // leads from the safety copy to its target
constexpr const char *kUntouched = "untouched"; // beside it until something overwrites the target

off_t sizeOf(int file)
{
    struct stat facts = {};
    if (fstat(file, &facts) != 0)
        FailToWrite();
    return facts.st_size;
}

/// Detects a full disk before anything is lost. Some shares don't report their free space.
void checkSpace(int file, off_t size)
{
    struct statvfs disk = {};
    if (fstatvfs(file, &disk) != 0 || disk.f_blocks == 0 ||
        off_t(disk.f_bavail * disk.f_frsize) + sizeOf(file) >= size)
        return;
    errno = ENOSPC;
    FailToWrite();
}

/// Doesn't change the file. Not all disks support this.
void reserveSpace(int file, off_t size)
{
    if (fallocate(file, FALLOC_FL_KEEP_SIZE, 0, size) == 0)
        return;
    if (errno != EOPNOTSUPP)
        FailToWrite();
    checkSpace(file, size);
}

void copyAll(int from, int to, const ImageJob &job = {})
{
    std::vector<char> buffer(1 << 20);
    ssize_t count = 0;
    while ((count = read(from, buffer.data(), buffer.size())) > 0) {
        if (job.IsCancelled())
            throw ImageError(ImageStatusCode::Cancelled);
        if (write(to, buffer.data(), count) != count)
            FailToWrite();
    }
    if (count < 0 || ftruncate(to, sizeOf(from)) != 0 || fdatasync(to) != 0)
        FailToWrite();
}

/// Some shares, such as WebDAV's in GNOME, show a new file only a moment after it was closed.
void awaitFile(const std::string &path)
{
    for (int pauses = 0; pauses < 150 && !Descriptor(path).IsOpen() && errno == ENOENT; ++pauses)
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
}

/// Flushes to the disk which files a folder has, and under which names.
void syncFolder(const fs::path &path)
{
    const Descriptor folder(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    fsync(folder);
}

/// The copy goes first: without it, the files beside it mean nothing.
void removeCopy(const fs::path &copy)
{
    std::error_code error;
    fs::remove(copy, error);
    fs::remove_all(copy.parent_path(), error);
}

/// The save in this folder, if its copy is complete.
std::optional<UnfinishedSave> saveIn(const fs::path &folder)
{
    std::error_code error;
    const fs::path target = fs::read_symlink(folder / kTargetLink, error);
    const fs::path copy = folder / target.filename();
    if (error || !fs::is_regular_file(copy, error))
        return {};
    return UnfinishedSave{target.string(), copy.string()};
}

enum class TargetState { Whole, Unfinished, Unknown };

/// Unknown while the disk is disconnected, or another computer has locked the file.
TargetState targetStateOf(const UnfinishedSave &save)
{
    using enum TargetState;
    std::error_code error;
    const File target = OpenForReading(save.target);
    if (!target) {
        const bool isMissing =
            errno == ENOENT && fs::exists(fs::path(save.target).parent_path(), error);
        return isMissing ? Unfinished : Unknown;
    }
    const File copy = OpenForReading(save.safetyCopy);
    int there = 0;
    int here = 0;
    while (copy && there == here && there != EOF) {
        there = getc_unlocked(target.get());
        here = getc_unlocked(copy.get());
    }
    if (!copy || std::ferror(target.get()) || std::ferror(copy.get()))
        return Unknown;
    if (there == EOF) // shares of the desktop copy a file when they can't rename it
        return here == EOF ? Whole : Unfinished;
    return fs::exists(fs::path(save.safetyCopy).parent_path() / kUntouched, error) ? Whole
                                                                                   : Unfinished;
}

/// False when another program has the lock. Otherwise we have it as long as the file stays open.
bool tryLock(int file)
{
    return flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

} // namespace

SafetyCopy::SafetyCopy(const std::string &folder, const std::string &targetPath)
    : m_target(targetPath), m_folder(fs::path(folder) / (WriterMark() + "XXXXXX"))
{
    std::error_code error;
    fs::create_directories(folder, error);
    if (!mkdtemp(m_folder.data())) // which only its owner may enter
        FailToWrite();
    m_path = fs::path(m_folder) / "part";
    if (!Descriptor(m_path, O_CREAT | O_EXCL | O_WRONLY, 0600).IsOpen())
        FailToWrite();
}

SafetyCopy::SafetyCopy(const UnfinishedSave &save)
    : m_target(save.target),
      m_folder(fs::path(save.safetyCopy).parent_path()),
      m_path(save.safetyCopy)
{
    m_secured.emplace(m_path, O_RDWR);
    if (!m_secured->IsOpen() || !tryLock(*m_secured))
        FailToWrite();
}

SafetyCopy::~SafetyCopy()
{
    const std::optional<UnfinishedSave> save = saveIn(m_folder);
    if (!save || targetStateOf(*save) == TargetState::Whole)
        removeCopy(m_path);
}

void SafetyCopy::CopyTo(const std::string &path, mode_t mode, const ImageJob &job) const
{
    const Descriptor from(m_path);
    Descriptor to(path, O_CREAT | O_EXCL | O_WRONLY, mode);
    if (!from.IsOpen() || !to.IsOpen())
        FailToWrite();
    copyAll(from, to, job);
    to.Close();
    awaitFile(path);
}

void SafetyCopy::Secure()
{
    if (m_secured)
        return;
    m_secured.emplace(m_path, O_RDWR);
    TakeRightsOf(m_target, *m_secured); // in case that gets lost
    struct stat facts = {};
    if (fstat(*m_secured, &facts) != 0 || fchmod(*m_secured, facts.st_mode | 0600) != 0 ||
        fsync(*m_secured) != 0)
        FailToWrite();
    tryLock(*m_secured);
    const fs::path folder(m_folder);
    const fs::path whole = folder / fs::path(m_target).filename();
    if (!Descriptor(folder / kUntouched, O_CREAT | O_WRONLY, 0600).IsOpen() ||
        symlink(m_target.c_str(), (folder / kTargetLink).c_str()) != 0 ||
        rename(m_path.c_str(), whole.c_str()) != 0)
        FailToWrite();
    m_path = whole;
    syncFolder(folder);
    syncFolder(folder.parent_path());
}

FileStamp SafetyCopy::OverwriteTarget()
{
    Descriptor target(m_target, O_RDWR);
    if (!target.IsOpen())
        return OverwriteInOneGo();
    reserveSpace(target, sizeOf(Descriptor(m_path)));
    BeginOverwriting();
    copyAll(*m_secured, target);
    const FileStamp written = StampOf(PathOf(target));
    target.Close();
    return written;
}

// Shares that the desktop mounts accept a file only from start to end, and keep its old content
// only when it is opened for appending.
FileStamp SafetyCopy::OverwriteInOneGo()
{
    Descriptor old(m_target, O_WRONLY | O_APPEND);
    if (!old.IsOpen())
        FailToWrite();
    checkSpace(old, sizeOf(Descriptor(m_path)));
    BeginOverwriting();
    if (ftruncate(old, 0) != 0)
        FailToWrite();
    old.Close();
    Descriptor emptied(m_target, O_WRONLY | O_APPEND);
    if (!emptied.IsOpen())
        FailToWrite();
    copyAll(*m_secured, emptied);
    emptied.Close();
    return StampOf(m_target);
}

// From now on the target may be half written. That must be on the disk first, or such a file could
// count as complete after a power cut.
void SafetyCopy::BeginOverwriting()
{
    Secure();
    if (unlink((fs::path(m_folder) / kUntouched).c_str()) != 0 && errno != ENOENT)
        FailToWrite();
    syncFolder(m_folder);
}

std::vector<UnfinishedSave>
CleanSafetyFolder(const std::string &folder,
                  const std::function<bool(const std::string &target)> &mayCheck)
{
    std::vector<UnfinishedSave> saves;
    std::error_code error;
    for (const fs::directory_entry &entry : fs::directory_iterator(folder, error)) {
        std::optional<UnfinishedSave> save = saveIn(entry.path());
        if (!save) {
            if (IsAbandoned(entry.path()))
                fs::remove_all(entry.path(), error);
            continue;
        }
        const Descriptor copy(save->safetyCopy, O_RDWR);
        if (!tryLock(copy) || (mayCheck && !mayCheck(save->target)))
            continue;
        const TargetState state = targetStateOf(*save);
        if (state == TargetState::Whole)
            DropSave(*save);
        if (state != TargetState::Unfinished)
            continue;
        save->found = StampOf(save->target);
        const auto other = std::ranges::find(saves, save->target, &UnfinishedSave::target);
        if (other == saves.end())
            saves.push_back(*save);
        else if (fs::last_write_time(other->safetyCopy, error) <
                 fs::last_write_time(save->safetyCopy, error))
            *other = *save; // once that is put back, the older ones are dropped
    }
    return saves;
}

void DropSave(const UnfinishedSave &save)
{
    removeCopy(save.safetyCopy);
}

void DropSavesOf(const std::string &target, const std::string &folder)
{
    std::error_code error;
    for (const fs::directory_entry &entry : fs::directory_iterator(folder, error)) {
        const std::optional<UnfinishedSave> save = saveIn(entry.path());
        if (!save || save->target != target || !tryLock(Descriptor(save->safetyCopy, O_RDWR)))
            continue;
        syncFolder(fs::path(target).parent_path()); // or a power cut may restore a damaged file
        DropSave(*save);
    }
}

} // namespace Juv

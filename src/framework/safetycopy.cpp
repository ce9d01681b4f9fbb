#include "safetycopy.h"

#include "descriptor.h"
#include "imagejob.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <optional>
#include <thread>

#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

namespace Juv {

namespace fs = std::filesystem;

namespace {

constexpr const char *kTargetLink = "saved as"; // leads from the copy to its target

off_t sizeOf(int file)
{
    struct stat facts = {};
    if (fstat(file, &facts) != 0)
        FailToWrite();
    return facts.st_size;
}

/// A full disk shows before anything is lost.
void reserveSpace(int file, off_t size)
{
    const off_t oldSize = sizeOf(file);
    if (const int error = posix_fallocate(file, 0, size); error != 0) {
        errno = ftruncate(file, oldSize) == 0 ? error : errno;
        FailToWrite();
    }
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

/// For a file that has to become empty first. Some shares don't tell how much they can hold.
void checkSpace(int file, off_t size)
{
    struct statvfs disk = {};
    if (fstatvfs(file, &disk) != 0 || disk.f_blocks == 0 ||
        off_t(disk.f_bavail * disk.f_frsize) + sizeOf(file) >= size)
        return;
    errno = ENOSPC;
    FailToWrite();
}

/// Shares that the desktop opens take a file only from begin to end, and keep what it holds only
/// for more to be added.
FileStamp overwriteInOneGo(int from, const std::string &path, bool &isOldLost)
{
    Descriptor old(path, O_WRONLY | O_APPEND);
    if (!old.IsOpen())
        FailToWrite();
    checkSpace(old, sizeOf(from));
    isOldLost = true;
    if (ftruncate(old, 0) != 0)
        FailToWrite();
    old.Close();
    Descriptor emptied(path, O_WRONLY | O_APPEND);
    if (!emptied.IsOpen())
        FailToWrite();
    copyAll(from, emptied);
    emptied.Close();
    return StampOf(path);
}

/// Returns what was written into a file that exists.
FileStamp overwrite(int from, const std::string &path, bool &isOldLost)
{
    Descriptor to(path, O_RDWR); // reserving space also reads on some file systems
    if (!to.IsOpen())
        return overwriteInOneGo(from, path, isOldLost);
    reserveSpace(to, sizeOf(from));
    isOldLost = true;
    copyAll(from, to);
    const FileStamp written = StampOf(PathOf(to));
    to.Close();
    return written;
}

bool isSameContent(const fs::path &first, const fs::path &second)
{
    std::error_code error;
    if (fs::file_size(first, error) != fs::file_size(second, error) || error)
        return false;
    std::ifstream a(first, std::ios::binary);
    std::ifstream b(second, std::ios::binary);
    using Bytes = std::istreambuf_iterator<char>;
    return std::equal(Bytes(a), Bytes(), Bytes(b), Bytes());
}

/// The copy goes first: alone, what is left beside it means nothing.
void removeCopy(const fs::path &copy)
{
    std::error_code error;
    fs::remove(copy, error);
    fs::remove_all(copy.parent_path(), error);
}

/// The one in this folder, if it is whole.
std::optional<UnfinishedSave> saveIn(const fs::path &folder)
{
    std::error_code error;
    const fs::path target = fs::read_symlink(folder / kTargetLink, error);
    const fs::path copy = folder / target.filename();
    if (error || !fs::is_regular_file(copy, error))
        return {};
    return UnfinishedSave{target.string(), copy.string()};
}

/// False when another program has it. Otherwise it is ours, as long as the file stays open.
bool lock(int file)
{
    return flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

/// Where processes have their numbers: no other computer has the same mark, nor another container,
/// nor this computer once it starts anew. Empty when nothing tells.
const std::string &markOfSystem()
{
    static const std::string s_mark = [] {
        std::string start;
        std::ifstream("/proc/sys/kernel/random/boot_id") >> start;
        struct stat numbers = {};
        return !start.empty() && stat("/proc/self/ns/pid", &numbers) == 0
                   ? start + '-' + std::to_string(numbers.st_ino) + '-'
                   : std::string();
    }();
    return s_mark;
}

bool isWriterGone(const std::string &name)
{
    const size_t mark = markOfSystem().empty() ? std::string::npos : name.find(markOfSystem());
    if (mark == std::string::npos)
        return false;
    const pid_t writer = std::atoi(name.c_str() + mark + markOfSystem().size());
    return writer > 0 && kill(writer, 0) != 0 && errno == ESRCH;
}

} // namespace

std::string WriterMark()
{
    return markOfSystem().empty() ? "" : markOfSystem() + std::to_string(getpid()) + '-';
}

bool IsAbandoned(const std::string &path)
{
    if (isWriterGone(fs::path(path).filename()))
        return true;
    std::error_code error;
    const auto age = fs::file_time_type::clock::now() - fs::last_write_time(path, error);
    return !error && age > std::chrono::hours(24);
}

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

SafetyCopy::~SafetyCopy()
{
    if (!m_isNeeded)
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
    if (!m_secured->IsOpen() || fdatasync(*m_secured) != 0)
        FailToWrite();
    lock(*m_secured);
    const fs::path target(m_target);
    const fs::path whole = fs::path(m_folder) / target.filename();
    if (symlink(m_target.c_str(), (fs::path(m_folder) / kTargetLink).c_str()) != 0 ||
        rename(m_path.c_str(), whole.c_str()) != 0)
        FailToWrite();
    m_path = whole;
}

void SafetyCopy::Keep()
{
    Secure();
    m_isNeeded = true;
}

FileStamp SafetyCopy::OverwriteTarget()
{
    Secure();
    const FileStamp written = overwrite(*m_secured, m_target, m_isNeeded);
    m_isNeeded = false;
    return written;
}

std::vector<UnfinishedSave>
UnfinishedSaves(const std::string &folder,
                const std::function<bool(const std::string &target)> &isReachable)
{
    std::vector<UnfinishedSave> saves;
    std::error_code error;
    for (const fs::directory_entry &entry : fs::directory_iterator(folder, error)) {
        const std::optional<UnfinishedSave> save = saveIn(entry.path());
        if (!save) {
            if (IsAbandoned(entry.path()))
                fs::remove_all(entry.path(), error);
            continue;
        }
        const Descriptor copy(save->copy, O_RDWR);
        if (!lock(copy) || (isReachable && !isReachable(save->target)))
            continue;
        if (isSameContent(save->copy, save->target)) // only the end of the work was missed
            DropSave(*save);
        else
            saves.push_back(*save);
    }
    return saves;
}

ImageStatus FinishSave(const UnfinishedSave &save)
{
    return RunImageJob(nullptr, [&](ImageJob &) {
        const Descriptor from(save.copy);
        if (!from.IsOpen())
            FailToWrite();
        Descriptor(save.target, O_CREAT | O_EXCL | O_WRONLY, 0600); // when it is missing
        bool isOldLost = true;
        overwrite(from, save.target, isOldLost);
        DropSave(save);
    });
}

void DropSave(const UnfinishedSave &save)
{
    removeCopy(save.copy);
}

void DropSavesOf(const std::string &target, const std::string &folder)
{
    std::error_code error;
    for (const fs::directory_entry &entry : fs::directory_iterator(folder, error)) {
        const std::optional<UnfinishedSave> save = saveIn(entry.path());
        if (save && save->target == target && lock(Descriptor(save->copy, O_RDWR)))
            DropSave(*save);
    }
}

} // namespace Juv

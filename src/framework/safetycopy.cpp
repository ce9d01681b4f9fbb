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
#include <utility>

#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

namespace Juv {

namespace fs = std::filesystem;

namespace {

constexpr const char *kTargetLink = "saved as"; // leads from the copy to its target
constexpr const char *kUntouched = "untouched"; // beside it until something overwrites the target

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
FileStamp overwriteInOneGo(int from, const std::string &path, const fs::path &untouched)
{
    Descriptor old(path, O_WRONLY | O_APPEND);
    if (!old.IsOpen())
        FailToWrite();
    checkSpace(old, sizeOf(from));
    fs::remove(untouched);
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
FileStamp overwrite(int from, const std::string &path, const fs::path &untouched)
{
    Descriptor to(path, O_RDWR); // reserving space also reads on some file systems
    if (!to.IsOpen())
        return overwriteInOneGo(from, path, untouched);
    reserveSpace(to, sizeOf(from));
    fs::remove(untouched);
    copyAll(from, to);
    const FileStamp written = StampOf(PathOf(to));
    to.Close();
    return written;
}

/// Whether a file is another one up to its own end.
bool isBeginningOf(const fs::path &path, const fs::path &whole)
{
    std::ifstream a(path, std::ios::binary);
    std::ifstream b(whole, std::ios::binary);
    using Bytes = std::istreambuf_iterator<char>;
    return a && b && std::mismatch(Bytes(a), Bytes(), Bytes(b), Bytes()).first == Bytes();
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

SafetyCopy::SafetyCopy(const UnfinishedSave &save)
    : m_target(save.target), m_folder(fs::path(save.copy).parent_path()), m_path(save.copy)
{
    m_secured.emplace(m_path, O_RDWR);
    if (!m_secured->IsOpen() || !lock(*m_secured))
        FailToWrite();
}

SafetyCopy::~SafetyCopy()
{
    if (!saveIn(m_folder))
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
    struct stat old = {};
    if (stat(m_target.c_str(), &old) == 0)
        fchmod(*m_secured, old.st_mode | 0600); // for when that gets lost
    Descriptor(fs::path(m_folder) / kUntouched, O_CREAT | O_WRONLY, 0600);
    const fs::path target(m_target);
    const fs::path whole = fs::path(m_folder) / target.filename();
    if (symlink(m_target.c_str(), (fs::path(m_folder) / kTargetLink).c_str()) != 0 ||
        rename(m_path.c_str(), whole.c_str()) != 0)
        FailToWrite();
    m_path = whole;
}

FileStamp SafetyCopy::OverwriteTarget()
{
    Secure();
    return overwrite(*m_secured, m_target, fs::path(m_folder) / kUntouched);
}

std::vector<UnfinishedSave>
UnfinishedSaves(const std::string &folder,
                const std::function<bool(const std::string &target)> &isReachable)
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
        const Descriptor copy(save->copy, O_RDWR);
        if (!lock(copy) || (isReachable && !isReachable(save->target)) ||
            !fs::exists(fs::path(save->target).parent_path(), error)) // on a disk that is away
            continue;
        save->found = StampOf(save->target);
        // Shares of the desktop copy a file when they can't rename it.
        const bool isWhole = isBeginningOf(save->target, save->copy)
                                 ? save->found.size == int64_t(fs::file_size(save->copy, error))
                                 : save->found.size >= 0 &&
                                       fs::exists(entry.path() / kUntouched, error);
        if (isWhole)
            DropSave(*save);
        else
            saves.push_back(*save);
    }
    // Only the newest for each target: once that is whole again, the others are dropped.
    std::ranges::sort(saves, {}, [](const UnfinishedSave &save) {
        return std::pair(save.target, -StampOf(save.copy).modified);
    });
    const auto older = std::ranges::unique(saves, {}, &UnfinishedSave::target);
    saves.erase(older.begin(), older.end());
    return saves;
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

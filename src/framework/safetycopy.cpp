#include "safetycopy.h"

#include "descriptor.h"
#include "imagejob.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <optional>

#include <sys/file.h>
#include <sys/stat.h>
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

/// Returns what was written.
FileStamp copyAll(int from, Descriptor &to)
{
    std::vector<char> buffer(1 << 20);
    ssize_t count = 0;
    while ((count = read(from, buffer.data(), buffer.size())) > 0) {
        if (write(to, buffer.data(), count) != count)
            FailToWrite();
    }
    if (count < 0 || ftruncate(to, sizeOf(from)) != 0 || fdatasync(to) != 0)
        FailToWrite();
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

} // namespace

bool IsAbandoned(const std::string &path)
{
    std::error_code error;
    const auto age = fs::file_time_type::clock::now() - fs::last_write_time(path, error);
    return !error && age > std::chrono::hours(24);
}

SafetyCopy::SafetyCopy(const std::string &folder, const std::string &targetPath)
    : m_target(targetPath), m_folder(fs::path(folder) / "XXXXXX")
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

FileStamp SafetyCopy::OverwriteTarget()
{
    Descriptor from(m_path, O_RDWR);
    Descriptor to(m_target, O_RDWR); // reserving space also reads on some file systems
    if (!from.IsOpen() || !to.IsOpen() || fdatasync(from) != 0)
        FailToWrite();
    lock(from);
    const fs::path target(m_target);
    const fs::path whole = fs::path(m_folder) / target.filename();
    if (symlink(m_target.c_str(), (fs::path(m_folder) / kTargetLink).c_str()) != 0 ||
        rename(m_path.c_str(), whole.c_str()) != 0)
        FailToWrite();
    m_path = whole;

    reserveSpace(to, sizeOf(from));
    m_isNeeded = true;
    const FileStamp written = copyAll(from, to);
    m_isNeeded = false;
    return written;
}

std::vector<UnfinishedSave> UnfinishedSaves(const std::string &folder)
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
        if (!lock(copy))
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
        const int whenMissing = fs::exists(save.target) ? 0 : O_CREAT;
        Descriptor to(save.target, O_RDWR | whenMissing, 0600);
        if (!from.IsOpen() || !to.IsOpen())
            FailToWrite();
        reserveSpace(to, sizeOf(from));
        copyAll(from, to);
        DropSave(save);
    });
}

void DropSave(const UnfinishedSave &save)
{
    removeCopy(save.copy);
}

} // namespace Juv

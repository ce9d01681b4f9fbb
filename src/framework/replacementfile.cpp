#include "replacementfile.h"

#include "imagejob.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <filesystem>
#include <random>
#include <utility>
#include <vector>

#include <fcntl.h>
#include <linux/limits.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace Juv {

namespace fs = std::filesystem;

namespace {

[[noreturn]] void fail()
{
    throw ImageError(ImageStatusCode::CannotWrite, std::strerror(errno));
}

class Descriptor
{
public:
    Descriptor(const std::string &path, int flags, mode_t mode = 0)
        : m_number(open(path.c_str(), flags | O_CLOEXEC, mode))
    {
    }
    ~Descriptor() { isOpen() && ::close(m_number); }
    Descriptor(const Descriptor &) = delete;
    Descriptor &operator=(const Descriptor &) = delete;

    operator int() const { return m_number; }
    bool isOpen() const { return m_number >= 0; }
    /// Some disks tell only now that they are full.
    void close()
    {
        if (::close(std::exchange(m_number, -1)) != 0)
            fail();
    }

private:
    int m_number;
};

constexpr const char *kPrefix = ".juv-";
constexpr const char *kSuffix = ".part";

/// Saves that were killed leave their files. Nobody writes any more to those that are old.
void removeLeftovers(const fs::path &folder)
{
    const auto isOld = [](const fs::directory_entry &entry, std::error_code &error) {
        return fs::file_time_type::clock::now() - entry.last_write_time(error) >
               std::chrono::hours(24);
    };
    std::error_code error;
    for (const fs::directory_entry &entry : fs::directory_iterator(folder, error)) {
        const std::string name = entry.path().filename().string();
        if (name.starts_with(kPrefix) && name.ends_with(kSuffix) && isOld(entry, error) && !error)
            fs::remove(entry.path(), error);
    }
}

/// Hidden, and without a picture's suffix, so that no browser shows it. Empty on failure.
std::string createFileIn(const fs::path &folder, mode_t mode)
{
    std::random_device random;
    for (int attempt = 0; attempt < 100; ++attempt) {
        const std::string path = folder / (kPrefix + std::to_string(random()) + kSuffix);
        if (Descriptor(path, O_CREAT | O_EXCL | O_WRONLY, mode).isOpen())
            return path;
        if (errno != EEXIST)
            break;
    }
    return {};
}

/// Access lists, the tags of file managers, and the like.
void copyAttributes(const std::string &from, int to)
{
    std::vector<char> names(std::max<ssize_t>(listxattr(from.c_str(), nullptr, 0), 0));
    names.resize(std::max<ssize_t>(listxattr(from.c_str(), names.data(), names.size()), 0));
    for (size_t i = 0; i < names.size(); i += std::strlen(&names[i]) + 1) {
        std::vector<char> value(XATTR_SIZE_MAX);
        const ssize_t size = getxattr(from.c_str(), &names[i], value.data(), value.size());
        if (size >= 0)
            fsetxattr(to, &names[i], value.data(), size, 0);
    }
}

/// As far as user and disk allow.
void takeRightsOf(const std::string &path, const struct stat &old, int file)
{
    [[maybe_unused]] const bool isKept =
        fchown(file, old.st_uid, old.st_gid) == 0 || fchown(file, -1, old.st_gid) == 0;
    fchmod(file, old.st_mode);
    copyAttributes(path, file);
}

} // namespace

ReplacementFile::ReplacementFile(const std::string &targetPath)
{
    std::error_code error;
    const fs::path target = fs::weakly_canonical(targetPath, error);
    if (error || (fs::exists(target, error) && !fs::is_regular_file(target, error)))
        throw ImageError(ImageStatusCode::CannotWrite);
    m_target = target.string();
    const bool exists = fs::exists(target, error);
    if (exists && faccessat(AT_FDCWD, m_target.c_str(), W_OK, AT_EACCESS) != 0)
        fail(); // renaming could replace a file that is protected

    removeLeftovers(target.parent_path());
    m_path = createFileIn(target.parent_path(), 0666);
    if (m_path.empty() && exists && (errno == EACCES || errno == EPERM)) {
        m_inPlace = true;
        m_path = createFileIn(fs::temp_directory_path(), 0600);
    }
    if (m_path.empty())
        fail();
}

ReplacementFile::~ReplacementFile()
{
    if (!m_path.empty())
        unlink(m_path.c_str());
}

void ReplacementFile::Commit()
{
    if (m_inPlace)
        return CopyOverTarget();
    struct stat old = {};
    const bool exists = stat(m_target.c_str(), &old) == 0;
    if (exists) {
        Descriptor file(m_path, O_WRONLY);
        takeRightsOf(m_target, old, file);
        if (!file.isOpen() || fdatasync(file) != 0)
            fail(); // once renamed, nothing is left of the old file
        file.close();
    }
    if (rename(m_path.c_str(), m_target.c_str()) == 0)
        m_path.clear();
    else if (exists && (errno == EPERM || errno == EACCES || errno == EBUSY))
        CopyOverTarget(); // others' files in a shared folder may be written, but not replaced
    else
        fail();
}

void ReplacementFile::CopyOverTarget()
{
    Descriptor from(m_path, O_RDONLY);
    Descriptor to(m_target, O_RDWR); // reserving space also reads on some file systems
    struct stat size = {};
    struct stat oldSize = {};
    if (!from.isOpen() || !to.isOpen() || fstat(from, &size) != 0 || fstat(to, &oldSize) != 0)
        fail();
    if (const int error = posix_fallocate(to, 0, size.st_size); error != 0) {
        errno = ftruncate(to, oldSize.st_size) == 0 ? error : errno;
        fail(); // a full disk shows before anything is lost
    }
    try {
        std::vector<char> buffer(1 << 20);
        ssize_t count = 0;
        while ((count = read(from, buffer.data(), buffer.size())) > 0) {
            if (write(to, buffer.data(), count) != count)
                fail();
        }
        if (count < 0 || ftruncate(to, size.st_size) != 0)
            fail();
        to.close();
    } catch (const ImageError &error) {
        throw ImageError(ImageStatusCode::CannotWrite,
                         error.Details() + "; the whole picture is in " + KeepCopy());
    }
}

std::string ReplacementFile::KeepCopy()
{
    fs::path kept = fs::path(m_path).replace_extension(fs::path(m_target).extension());
    kept.replace_filename(kept.filename().string().substr(1)); // no longer hidden
    std::error_code error;
    fs::rename(m_path, kept, error);
    const std::string path = error ? m_path : kept.string();
    m_path.clear();
    return path;
}

} // namespace Juv

#include "replacementfile.h"

#include "imagejob.h"

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <random>
#include <utility>
#include <vector>

#include <fcntl.h>
#include <sys/stat.h>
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

/// Hidden, and without a picture's suffix, so that no browser shows it. Empty on failure.
std::string createFileIn(const fs::path &folder, mode_t mode)
{
    std::random_device random;
    for (int attempt = 0; attempt < 100; ++attempt) {
        const std::string path = folder / (".juv-" + std::to_string(random()) + ".part");
        if (Descriptor(path, O_CREAT | O_EXCL | O_WRONLY, mode).isOpen())
            return path;
        if (errno != EEXIST)
            break;
    }
    return {};
}

/// As far as user and disk allow.
void takeRightsOf(const struct stat &old, int file)
{
    [[maybe_unused]] const bool isKept =
        fchown(file, old.st_uid, old.st_gid) == 0 || fchown(file, -1, old.st_gid) == 0;
    fchmod(file, old.st_mode);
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
        takeRightsOf(old, file);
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
    Descriptor to(m_target, O_WRONLY);
    struct stat size = {};
    struct stat oldSize = {};
    if (!from.isOpen() || !to.isOpen() || fstat(from, &size) != 0 || fstat(to, &oldSize) != 0)
        fail();
    if (const int error = posix_fallocate(to, 0, size.st_size); error != 0) {
        errno = ftruncate(to, oldSize.st_size) == 0 ? error : errno;
        fail(); // a full disk shows before anything is lost
    }
    std::vector<char> buffer(1 << 20);
    ssize_t count = 0;
    while ((count = read(from, buffer.data(), buffer.size())) > 0) {
        if (write(to, buffer.data(), count) != count)
            fail();
    }
    if (count < 0 || ftruncate(to, size.st_size) != 0)
        fail();
    to.close();
}

} // namespace Juv

#include "replacementfile.h"

#include "descriptor.h"
#include "imagejob.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <random>
#include <vector>

#include <linux/limits.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace Juv {

namespace fs = std::filesystem;

namespace {

constexpr const char *kPrefix = ".juv-";
constexpr const char *kSuffix = ".part";

void removeLeftovers(const fs::path &folder)
{
    std::error_code error;
    for (const fs::directory_entry &entry : fs::directory_iterator(folder, error)) {
        const std::string name = entry.path().filename().string();
        if (name.starts_with(kPrefix) && name.ends_with(kSuffix) && IsAbandoned(entry.path()))
            fs::remove(entry.path(), error);
    }
}

/// Hidden, and without a picture's suffix, so that no browser shows it. Empty on failure.
std::string createFileIn(const fs::path &folder, mode_t mode)
{
    std::random_device random;
    for (int attempt = 0; attempt < 100; ++attempt) {
        const std::string path = folder / (kPrefix + std::to_string(random()) + kSuffix);
        if (Descriptor(path, O_CREAT | O_EXCL | O_WRONLY, mode).IsOpen())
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

// What `Commit` finds out by trying, but for rare cases such as a file that is a mount point.
bool CanReplaceFile(const std::string &path)
{
    std::error_code error;
    const fs::path target = fs::weakly_canonical(path, error);
    struct stat file = {};
    struct stat folder = {};
    if (error || stat(target.c_str(), &file) != 0 ||
        stat(target.parent_path().c_str(), &folder) != 0)
        return true; // there is none, or the save will fail
    const uid_t user = geteuid();
    const bool isOwn = user == 0 || user == file.st_uid || user == folder.st_uid;
    return (isOwn || !(folder.st_mode & S_ISVTX)) &&
           faccessat(AT_FDCWD, target.parent_path().c_str(), W_OK | X_OK, AT_EACCESS) == 0;
}

ReplacementFile::ReplacementFile(const std::string &targetPath, const std::string &safetyFolder,
                                 const std::string &replacedStamp)
    : m_safetyFolder(safetyFolder), m_replacedStamp(replacedStamp)
{
    std::error_code error;
    const fs::path target = fs::weakly_canonical(targetPath, error);
    if (error || (fs::exists(target, error) && !fs::is_regular_file(target, error)))
        throw ImageError(ImageStatusCode::CannotWrite);
    m_target = target.string();
    const bool exists = fs::exists(target, error);
    if (exists && faccessat(AT_FDCWD, m_target.c_str(), W_OK, AT_EACCESS) != 0)
        FailToWrite(); // renaming could replace a file that is protected

    removeLeftovers(target.parent_path());
    // What others may do with the old file is known at the end.
    m_path = createFileIn(target.parent_path(), exists ? 0600 : 0666);
    if (!m_path.empty())
        return;
    if (!exists || (errno != EACCES && errno != EPERM))
        FailToWrite();
    m_copy.emplace(m_safetyFolder, m_target);
}

ReplacementFile::~ReplacementFile()
{
    if (!m_path.empty())
        unlink(m_path.c_str());
}

FileStamp ReplacementFile::Commit()
{
    if (m_copy) {
        SpareNewerTarget();
        return m_copy->OverwriteTarget();
    }
    struct stat old = {};
    const bool exists = stat(m_target.c_str(), &old) == 0;
    if (exists) {
        Descriptor file(m_path, O_WRONLY);
        takeRightsOf(m_target, old, file);
        if (!file.IsOpen() || fdatasync(file) != 0)
            FailToWrite(); // once renamed, nothing is left of the old file
        file.Close();
    }
    const FileStamp written = StampOf(m_path); // it keeps that under its new name
    SpareNewerTarget();
    if (rename(m_path.c_str(), m_target.c_str()) == 0) {
        m_path.clear();
        return written;
    }
    if (exists && (errno == EPERM || errno == EACCES || errno == EBUSY))
        return OverwriteTarget(); // others' files in a shared folder may be written, not replaced
    FailToWrite();
}

FileStamp ReplacementFile::OverwriteTarget()
{
    m_copy.emplace(m_safetyFolder, m_target);
    std::error_code error;
    fs::copy_file(m_path, m_copy->Path(), fs::copy_options::overwrite_existing, error);
    if (error)
        throw ImageError(ImageStatusCode::CannotWrite, error.message());
    SpareNewerTarget();
    return m_copy->OverwriteTarget();
}

// To be called at the last moment: to render a picture and write it takes long.
void ReplacementFile::SpareNewerTarget() const
{
    const FileStamp present = StampOf(m_target);
    if (!m_replacedStamp.empty() && present.size >= 0 && present.StringRepr() != m_replacedStamp)
        throw ImageError(ImageStatusCode::ChangedByOthers);
}

} // namespace Juv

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

/// Hidden, and without a picture's suffix, so that no browser shows it. Holds one byte, for
/// `takesChanges`. Empty on failure.
std::string createFileIn(const fs::path &folder, mode_t mode)
{
    const std::string start = kPrefix + WriterMark();
    std::random_device random;
    for (int attempt = 0; attempt < 100; ++attempt) {
        const std::string path = folder / (start + std::to_string(random()) + kSuffix);
        const Descriptor file(path, O_CREAT | O_EXCL | O_WRONLY, mode);
        if (file.IsOpen()) {
            [[maybe_unused]] const ssize_t count = write(file, "", 1);
            return path;
        }
        if (errno != EEXIST)
            break;
    }
    return {};
}

/// Shares that the desktop opens, and some others, take a file only in one go, from begin to end.
bool takesChanges(const std::string &path)
{
    const Descriptor file(path, O_RDWR);
    return file.IsOpen() && pwrite(file, "", 1, 0) == 1;
}

/// What others may do with an old file is known at the end.
mode_t modeBeside(bool isReplacing)
{
    return isReplacing ? 0600 : 0666;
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

// Some shares tell it only when the file is opened. Others refuse that, too, but for another
// reason.
bool MayWrite(const std::string &path)
{
    return faccessat(AT_FDCWD, path.c_str(), W_OK, AT_EACCESS) == 0 &&
           (Descriptor(path, O_WRONLY | O_APPEND).IsOpen() || errno != EACCES);
}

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
    if (exists && !MayWrite(m_target))
        FailToWrite(); // renaming could replace a file that is protected

    removeLeftovers(target.parent_path());
    m_path = createFileIn(target.parent_path(), modeBeside(exists));
    if (m_path.empty() && (!exists || (errno != EACCES && errno != EPERM)))
        FailToWrite();
    if (!m_path.empty()) {
        if (takesChanges(m_path))
            return;
        unlink(m_path.c_str()); // until all of it is there
    }
    m_copy.emplace(m_safetyFolder, m_target);
}

ReplacementFile::ReplacementFile(const UnfinishedSave &save)
    : ReplacementFile(save.target, fs::path(save.copy).parent_path().parent_path(),
                      save.found.StringRepr())
{
    if (!m_path.empty())
        unlink(m_path.c_str()); // until all of it is there
    m_copy.emplace(save);
}

ReplacementFile::~ReplacementFile()
{
    if (!m_path.empty())
        unlink(m_path.c_str());
}

FileStamp ReplacementFile::Commit(const ImageJob &job)
{
    const FileStamp written = ReplaceTarget(job);
    m_copy.reset();
    DropSavesOf(m_target, m_safetyFolder); // nobody must put an older picture back
    return written;
}

FileStamp ReplacementFile::ReplaceTarget(const ImageJob &job)
{
    struct stat old = {};
    const bool exists = stat(m_target.c_str(), &old) == 0;
    struct stat copy = {};
    const bool isPutBack = // the copy has the rights that the old file had
        m_copy && m_copy->IsSecured() && stat(m_copy->Path().c_str(), &copy) == 0;
    if (isPutBack && !exists)
        old = copy;
    else if (isPutBack)
        old.st_mode = copy.st_mode;
    const bool isBeside = !m_path.empty();
    if (isBeside && m_copy)
        m_copy->CopyTo(m_path, modeBeside(exists || isPutBack), job);
    if (isBeside && (exists || isPutBack)) {
        Descriptor file(m_path, m_copy ? O_RDONLY : O_WRONLY);
        takeRightsOf(m_target, old, file);
        if (!file.IsOpen() || fdatasync(file) != 0)
            FailToWrite(); // once renamed, nothing is left of the old file
        file.Close();
    }
    const FileStamp written = StampOf(m_path); // it keeps that under its new name
    if (exists && m_copy)
        m_copy->Secure(); // such shares delete the old file before they rename the new one
    SpareNewerTarget();
    job.PassLastTest();
    if (!isBeside)
        return m_copy->OverwriteTarget();

    if (rename(m_path.c_str(), m_target.c_str()) == 0) {
        m_path.clear();
        return written;
    }
    const int reason = errno;
    const FileStamp present = StampOf(m_target);
    if (present.size >= 0 && present == written)
        return written; // the server was gone before it could tell
    if (exists)
        SecureCopy(); // the old file may be lost
    if (exists && present.size >= 0 && (reason == EPERM || reason == EACCES || reason == EBUSY)) {
        SpareNewerTarget(); // others' files in a shared folder may be written, not replaced
        return m_copy->OverwriteTarget();
    }
    errno = reason;
    FailToWrite();
}

void ReplacementFile::SecureCopy()
{
    if (!m_copy) {
        m_copy.emplace(m_safetyFolder, m_target);
        std::error_code error;
        fs::copy_file(m_path, m_copy->Path(), fs::copy_options::overwrite_existing, error);
        if (error)
            throw ImageError(ImageStatusCode::CannotWrite, error.message());
    }
    m_copy->Secure();
}

// To be called at the last moment: to render a picture and write it takes long.
void ReplacementFile::SpareNewerTarget() const
{
    const FileStamp present = StampOf(m_target);
    if (!m_replacedStamp.empty() && present.size >= 0 &&
        present != FileStamp::FromString(m_replacedStamp))
        throw ImageError(ImageStatusCode::ChangedByOthers);
}

} // namespace Juv

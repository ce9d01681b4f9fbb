#include "replacementfile.h"

#include "descriptor.h"
#include "imagejob.h"
#include "leftovers.h"

#include <cerrno>
#include <filesystem>
#include <random>

#include <sys/stat.h>
#include <unistd.h>

namespace Juv {

namespace fs = std::filesystem;

// A save goes one of three ways, which the constructor finds out by trying:
//
//     m_part alone              the picture is written beside the target, and takes its name
//     m_part and m_safetyCopy   some shares accept a file only from start to end: the picture is
//                               written to the safety copy first, then copied beside the target
//     m_safetyCopy alone        the folder takes no new file: the safety copy overwrites the target
//
// Where the file beside the target can't take its name, the first two end like the third.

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

/// Shares that the desktop mounts, and some others, accept a file only from start to end.
bool takesChanges(const std::string &path)
{
    const Descriptor file(path, O_RDWR);
    return file.IsOpen() && pwrite(file, "", 1, 0) == 1;
}

/// The rights of an old file are copied at the end.
mode_t modeBeside(bool isReplacing)
{
    return isReplacing ? 0600 : 0666;
}

/// Gives a new file the rights and attributes of the old one, and flushes it to the disk: once it
/// is renamed, the old one is gone.
void completeLike(const std::string &old, const std::string &path, int flags)
{
    Descriptor file(path, flags);
    TakeRightsOf(old, file);
    if (!file.IsOpen() || fdatasync(file) != 0)
        FailToWrite();
    file.Close();
}

} // namespace

// Some shares report it only when the file is opened. Others refuse that, too, but for another
// reason.
bool MayWrite(const std::string &path)
{
    return faccessat(AT_FDCWD, path.c_str(), W_OK, AT_EACCESS) == 0 &&
           (Descriptor(path, O_WRONLY | O_APPEND).IsOpen() || errno != EACCES);
}

// Predicts what `Commit` finds out by trying, except for rare cases such as mounted files.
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
    m_part = createFileIn(target.parent_path(), modeBeside(exists));
    if (m_part.empty() && (!exists || (errno != EACCES && errno != EPERM)))
        FailToWrite();
    if (!m_part.empty()) {
        if (takesChanges(m_part))
            return;
        unlink(m_part.c_str()); // `CompletePart` writes it in one go
    }
    m_safetyCopy.emplace(m_safetyFolder, m_target);
}

ReplacementFile::ReplacementFile(const UnfinishedSave &save)
    : ReplacementFile(save.target, fs::path(save.safetyCopy).parent_path().parent_path(),
                      save.found.StringRepr())
{
    if (!m_part.empty())
        unlink(m_part.c_str()); // `CompletePart` writes it in one go
    m_safetyCopy.emplace(save);
}

ReplacementFile::~ReplacementFile()
{
    if (!m_part.empty())
        unlink(m_part.c_str());
}

FileStamp ReplacementFile::Commit(const ImageJob &job)
{
    const FileStamp part = CompletePart(job);
    SpareNewerTarget();
    job.ForbidCancel();
    const FileStamp written =
        m_part.empty() ? m_safetyCopy->OverwriteTarget() : ReplaceTarget(part);
    if (m_safetyCopy)
        m_safetyCopy->Release();
    DropSavesOf(m_target, m_safetyFolder); // nobody must put an older picture back
    return written;
}

// Returns the stamp of the file beside the target. Renaming doesn't change it.
FileStamp ReplacementFile::CompletePart(const ImageJob &job)
{
    if (m_part.empty())
        return {};
    // A safety copy that is put back has the rights of the old file, which may be gone.
    const std::string &old =
        m_safetyCopy && m_safetyCopy->IsSecured() ? m_safetyCopy->Path() : m_target;
    std::error_code error;
    const bool isReplacing = fs::exists(old, error);
    if (m_safetyCopy)
        m_safetyCopy->CopyTo(m_part, modeBeside(isReplacing), job);
    if (isReplacing)
        completeLike(old, m_part, m_safetyCopy ? O_RDONLY : O_WRONLY);
    if (isReplacing && m_safetyCopy)
        m_safetyCopy->Secure(); // such shares delete the old file before they rename the new one
    return StampOf(m_part);
}

FileStamp ReplacementFile::ReplaceTarget(const FileStamp &part)
{
    std::error_code error;
    const bool isReplacing = fs::exists(m_target, error);
    if (rename(m_part.c_str(), m_target.c_str()) == 0) {
        m_part.clear();
        return part;
    }
    const int reason = errno;
    const FileStamp present = StampOf(m_target);
    const bool isThere = present.size >= 0;
    if (isThere && present == part)
        return part; // the server was gone before it could reply
    if (isThere && (reason == EPERM || reason == EACCES || reason == EBUSY))
        return OverwriteTarget();
    if (isReplacing && !isThere)
        KeepPart();
    errno = reason;
    FailToWrite();
}

// Files of others in a shared folder can be written, but not replaced.
FileStamp ReplacementFile::OverwriteTarget()
{
    CopyPart();
    SpareNewerTarget(); // as copying took a while
    return m_safetyCopy->OverwriteTarget();
}

void ReplacementFile::CopyPart()
{
    if (m_safetyCopy)
        return;
    m_safetyCopy.emplace(m_safetyFolder, m_target);
    std::error_code error;
    fs::copy_file(m_part, m_safetyCopy->Path(), fs::copy_options::overwrite_existing, error);
    errno = error.value();
    if (error)
        FailToWrite();
}

// The old file is lost, and the new one is all that is left. When there is no room for a safety
// copy, it stays in its folder, under a visible name that no cleaning removes.
void ReplacementFile::KeepPart()
{
    const ImageStatus copying = RunImageJob(nullptr, [this](ImageJob &) {
        CopyPart();
        m_safetyCopy->Secure();
    });
    if (copying.IsOk())
        return;
    const fs::path target(m_target);
    const std::string number = std::to_string(std::random_device()());
    const std::string name = target.stem().string() + '-' + number + target.extension().string();
    rename(m_part.c_str(), (target.parent_path() / name).c_str());
    m_part.clear();
}

// Call it at the last moment, as rendering and writing a picture take long.
void ReplacementFile::SpareNewerTarget() const
{
    const FileStamp present = StampOf(m_target);
    if (m_replacedStamp.empty() || present.size < 0 || present.StringRepr() == m_replacedStamp)
        return;
    if (present.content == 0)
        FailToWrite(); // another computer has locked it, so nobody knows whether it was changed
    throw ImageError(ImageStatusCode::ChangedByOthers);
}

} // namespace Juv

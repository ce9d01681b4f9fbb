#pragma once

#include "descriptor.h"
#include "filestamp.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include <sys/types.h>

namespace Juv {

class ImageJob;

/// For `SavePixelDataWithExifDeduceFormat`, the folder of safety copies. A path.
inline constexpr const char *kImageSaveOptionSafetyFolder = "SafetyFolder";

/// A save that was cut off: its file may be missing or damaged, but there is a safety copy.
struct UnfinishedSave
{
    std::string target;
    std::string safetyCopy; ///< the whole picture that was to be written
    FileStamp found{};      ///< what there is now instead, if anything
};

/// Keeps the new picture of a file that is overwritten, and so incomplete for a while. Once
/// secured, the safety copy stays until the target is complete, even if the save, the program or
/// the computer fails.
///
/// All failures throw `ImageError`.
class SafetyCopy
{
public:
    /// Creates the folder when it is missing.
    SafetyCopy(const std::string &folder, const std::string &targetPath);
    /// Takes over one that an earlier save has left.
    explicit SafetyCopy(const UnfinishedSave &save);
    /// Removes the file, unless it is secured and the target is incomplete.
    ~SafetyCopy();
    SafetyCopy(const SafetyCopy &) = delete;
    SafetyCopy &operator=(const SafetyCopy &) = delete;

    /// Where to write the picture. The file exists and is empty.
    const std::string &Path() const { return m_path; }
    /// Writes the picture to another file in one go, unless the job is cancelled meanwhile.
    void CopyTo(const std::string &path, mode_t mode, const ImageJob &job) const;
    /// Call it before anything that may damage the target.
    void Secure();
    bool IsSecured() const { return m_secured.has_value(); }
    /// Secures the picture first. Returns the target's new stamp.
    FileStamp OverwriteTarget();
    /// Call it when the target is complete. Leaves the file to `DropSavesOf`.
    void Release() { m_secured.reset(); }

private:
    FileStamp OverwriteInOneGo();
    void BeginOverwriting();

    const std::string m_target;
    std::string m_folder; // of this picture alone
    std::string m_path;
    std::optional<Descriptor> m_secured; // locked, so that others see that it is in use
};

/// Removes the safety copies that nobody needs any more. Returns those whose targets are missing or
/// half written, the newest for each target. Others wait for a later start: a program is still at
/// work, or `mayCheck` returns false for the target.
std::vector<UnfinishedSave>
CleanSafetyFolder(const std::string &folder,
                  const std::function<bool(const std::string &target)> &mayCheck = {});
/// Removes the safety copy.
void DropSave(const UnfinishedSave &save);
/// Removes the safety copies for a file that is complete again.
void DropSavesOf(const std::string &target, const std::string &folder);

} // namespace Juv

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

/// The new picture of a file that may get lost or damaged while it is replaced.
struct UnfinishedSave
{
    std::string target;
    std::string copy;  ///< the whole picture that was to be written
    FileStamp found{}; ///< what there is now instead, if anything
};

/// A picture for a file that isn't whole all the time while it is written. During that, the picture
/// is also here. Once it is secured it stays until the target is whole, however the save, the
/// program or the computer ends.
///
/// All that fails throws `ImageError`.
class SafetyCopy
{
public:
    /// The folder is made when there is none.
    SafetyCopy(const std::string &folder, const std::string &targetPath);
    /// Takes over one that was left.
    explicit SafetyCopy(const UnfinishedSave &save);
    /// Removes the copy, unless it is secured and the target isn't whole.
    ~SafetyCopy();
    SafetyCopy(const SafetyCopy &) = delete;
    SafetyCopy &operator=(const SafetyCopy &) = delete;

    /// Where to write the picture. The file exists and is empty.
    const std::string &Path() const { return m_path; }
    /// Makes a file of it that is written in one go, unless the job is cancelled meanwhile.
    void CopyTo(const std::string &path, mode_t mode, const ImageJob &job) const;
    /// To be called before the target may get lost.
    void Secure();
    bool IsSecured() const { return m_secured.has_value(); }
    /// Secures the copy first. Returns what the target is now.
    FileStamp OverwriteTarget();
    /// Leaves the copy to `DropSavesOf`, as the target is whole.
    void Release() { m_secured.reset(); }

private:
    FileStamp OverwriteInOneGo();
    void BeginOverwriting();

    const std::string m_target;
    std::string m_folder; // of this copy alone
    std::string m_path;
    std::optional<Descriptor> m_secured; // locked, so that others see who is at work
};

/// Removes the safety copies that nobody needs any more. Returns those whose targets are missing or
/// half written, the newest for each target. The others wait: a program is still at work, or the
/// target can't be read now.
std::vector<UnfinishedSave>
CleanSafetyFolder(const std::string &folder,
                  const std::function<bool(const std::string &target)> &isReachable = {});
/// Removes the copy.
void DropSave(const UnfinishedSave &save);
/// Removes the copies for a file that is whole again.
void DropSavesOf(const std::string &target, const std::string &folder);

} // namespace Juv

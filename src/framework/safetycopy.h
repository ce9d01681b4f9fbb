#pragma once

#include "descriptor.h"
#include "filestamp.h"
#include "status.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include <sys/types.h>

namespace Juv {

class ImageJob;

/// For `SavePixelDataWithExifDeduceFormat`, the folder of safety copies. A path.
inline constexpr const char *kImageSaveOptionSafetyFolder = "SafetyFolder";

/// A picture for a file that isn't whole all the time while it is written. During that, the picture
/// is also here; should the program end meanwhile, `UnfinishedSaves` finds it.
///
/// All that fails throws `ImageError`.
class SafetyCopy
{
public:
    /// The folder is made when there is none.
    SafetyCopy(const std::string &folder, const std::string &targetPath);
    /// Removes the copy, unless the target was damaged or lost.
    ~SafetyCopy();
    SafetyCopy(const SafetyCopy &) = delete;
    SafetyCopy &operator=(const SafetyCopy &) = delete;

    /// Where to write the picture. The file exists and is empty.
    const std::string &Path() const { return m_path; }
    /// Makes a file of it that is written in one go, unless the job is cancelled meanwhile.
    void CopyTo(const std::string &path, mode_t mode, const ImageJob &job) const;
    /// From now on `UnfinishedSaves` finds the copy, should the program end.
    void Secure();
    /// Leaves the copy to `UnfinishedSaves`, as the target is lost.
    void Keep();
    /// Tells what the target is now.
    FileStamp OverwriteTarget();

private:
    const std::string m_target;
    std::string m_folder; // of this copy alone
    std::string m_path;
    std::optional<Descriptor> m_secured; // locked, so that others see who is at work
    bool m_isNeeded = false;
};

/// Belongs into the name of a file or folder that only lasts as long as a save.
std::string WriterMark();
/// Whether a save left it behind when its program was killed: that is gone, as the mark tells, or
/// nobody has written to it for long.
bool IsAbandoned(const std::string &path);

/// A file that may be damaged, for the program ended while it was overwritten.
struct UnfinishedSave
{
    std::string target;
    std::string copy; ///< the whole picture that was to be written
};

/// Leaves out those at which a program is still working, and whose targets can't be reached.
std::vector<UnfinishedSave>
UnfinishedSaves(const std::string &folder,
                const std::function<bool(const std::string &target)> &isReachable = {});
/// Writes the copy where it belongs, and removes it once that is done.
ImageStatus FinishSave(const UnfinishedSave &save);
/// Removes the copy.
void DropSave(const UnfinishedSave &save);
/// Removes the copies for a file that was written anew since.
void DropSavesOf(const std::string &target, const std::string &folder);

} // namespace Juv

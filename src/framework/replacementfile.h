#pragma once

#include "filestamp.h"
#include "imagejob.h"
#include "safetycopy.h"

#include <optional>
#include <string>

namespace Juv {

/// For `SavePixelDataWithExifDeduceFormat`, the `FileStamp` of the file to be replaced, as text;
/// also that of no file. Any other one stays, and the save ends with
/// `ImageStatusCode::ChangedByOthers`.
inline constexpr const char *kImageSaveOptionReplacedStamp = "ReplacedStamp";

/// Whether nobody forbids to change a file that exists.
bool MayWrite(const std::string &path);
/// Whether a save can leave the old file whole for those who still read it, or has to overwrite it.
bool CanReplaceFile(const std::string &path);

/// A file that takes the place of another once it is complete; until then the old one stays whole.
///
/// Where no file can be replaced, it is overwritten, and some shares delete it first. Meanwhile a
/// copy waits in the safety folder. All that fails throws `ImageError`.
class ReplacementFile
{
public:
    /// Follows links, so that they stay links.
    ReplacementFile(const std::string &targetPath, const std::string &safetyFolder,
                    const std::string &replacedStamp = {});
    /// A copy that only has to be committed. It replaces what was found, nothing newer.
    explicit ReplacementFile(const UnfinishedSave &save);
    /// Removes what was not committed.
    ~ReplacementFile();
    ReplacementFile(const ReplacementFile &) = delete;
    ReplacementFile &operator=(const ReplacementFile &) = delete;

    /// Where to write, from begin on. The file exists.
    const std::string &Path() const { return m_copy ? m_copy->Path() : m_part; }
    /// Tells what was written, whoever changes it right after. A cancelled job ends it as long as
    /// the old file is whole, and that stays.
    FileStamp Commit(const ImageJob &job = {});

private:
    FileStamp CompletePart(const ImageJob &job);
    FileStamp ReplaceTarget(const FileStamp &part);
    FileStamp OverwriteTarget();
    void CopyPart();
    void KeepPart();
    void SpareNewerTarget() const;

    const std::string m_safetyFolder;
    const std::string m_replacedStamp; // empty for any
    std::string m_target;
    std::string m_part;               // beside the target
    std::optional<SafetyCopy> m_copy; // when none can be there, or only in one go
};

} // namespace Juv

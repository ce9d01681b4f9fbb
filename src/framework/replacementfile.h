#pragma once

#include "filestamp.h"
#include "imagejob.h"
#include "safetycopy.h"

#include <optional>
#include <string>

namespace Juv {

/// For `SavePixelDataWithExifDeduceFormat`, the `FileStamp` of the file to be replaced, as text; it
/// may be that of no file. Any other file stays, and the save ends with
/// `ImageStatusCode::ChangedByOthers`.
inline constexpr const char *kImageSaveOptionReplacedStamp = "ReplacedStamp";

/// Whether the user may change an existing file.
bool MayWrite(const std::string &path);
/// Whether a save can replace the file, instead of overwriting it while others may read it.
bool CanReplaceFile(const std::string &path);

/// A file that takes the place of another once it is complete; until then the old one stays intact.
///
/// Where files can't be replaced, the old one is overwritten, and some shares delete it first.
/// Meanwhile a safety copy protects the picture. All failures throw `ImageError`.
class ReplacementFile
{
public:
    /// Follows links, so that they stay links.
    ReplacementFile(const std::string &targetPath, const std::string &safetyFolder,
                    const std::string &replacedStamp = {});
    /// For a safety copy, ready to be committed. Replaces the file that was found, nothing newer.
    explicit ReplacementFile(const UnfinishedSave &save);
    /// Removes what was not committed.
    ~ReplacementFile();
    ReplacementFile(const ReplacementFile &) = delete;
    ReplacementFile &operator=(const ReplacementFile &) = delete;

    /// Where to write, from the beginning. The file exists.
    const std::string &Path() const { return m_safetyCopy ? m_safetyCopy->Path() : m_part; }
    /// Returns the stamp of the written file, even if others change it right after. The job can be
    /// cancelled until the old file is touched.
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
    std::string m_part;                     // beside the target
    std::optional<SafetyCopy> m_safetyCopy; // when no file can be there, or only written in one go
};

} // namespace Juv

#pragma once

#include <string>

namespace Juv {

/// A file that takes the place of another once it is complete; until then the old one stays whole.
///
/// All that fails throws `ImageError`.
class ReplacementFile
{
public:
    /// Follows links, so that they stay links.
    explicit ReplacementFile(const std::string &targetPath);
    /// Removes what was not committed.
    ~ReplacementFile();
    ReplacementFile(const ReplacementFile &) = delete;
    ReplacementFile &operator=(const ReplacementFile &) = delete;

    /// Where to write. The file exists and is empty.
    const std::string &Path() const { return m_path; }
    void Commit();

private:
    void CopyOverTarget();
    /// Gives the complete picture a name by which its owner finds it, and answers the path.
    std::string KeepCopy();

    std::string m_target;
    std::string m_path;
    bool m_inPlace = false; ///< when no file can be made beside the target
};

} // namespace Juv

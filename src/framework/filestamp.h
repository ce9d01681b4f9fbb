#pragma once

#include <cstdint>
#include <string>

namespace Juv {

/// Shows whether a file is still the same. A new name, new rights or links don't change the stamp.
struct FileStamp
{
    int64_t size = -1;    ///< below 0 when there is no file
    int64_t modified = 0; ///< the last change, in nanoseconds since 1970
    /// The time of creation, 0 when unknown. Programs that restore the time of the last change
    /// mostly write a new file.
    int64_t created = 0;
    /// A hash of the first and last bytes, where files keep their metadata. That may change while
    /// size and times stay, or are restored. 0 when the file can't be read now, for example because
    /// another computer has locked it.
    int64_t content = 0;

    std::string StringRepr() const;
    bool operator==(const FileStamp &) const = default;
};

FileStamp StampOf(const std::string &path);
/// Whether a file has been changed or replaced since it had the known stamp. New times alone count
/// only for formats whose middle may change without the ends and the size, so not for JPEG. A file
/// that is gone or locked counts as unchanged.
bool HasNewContent(const std::string &path, const FileStamp &known);

} // namespace Juv

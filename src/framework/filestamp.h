#pragma once

#include <cstdint>
#include <string>

namespace Juv {

/// Tells whether a file is still what it was. Neither renaming it nor new rights or links make it
/// another one.
struct FileStamp
{
    int64_t size = -1;    ///< below 0 when there is no file
    int64_t modified = 0; ///< the last change, in nanoseconds since 1970
    /// When the file came to be, 0 where nobody knows. Programs that put the time of the last
    /// change back mostly write a new file.
    int64_t created = 0;
    /// A number made of the first and last bytes, where files keep what they tell beside their
    /// pixels. That may change while all else stays, or is put back. 0 when nobody can read them
    /// now, as in a file that another computer has locked.
    int64_t content = 0;

    std::string StringRepr() const;
    bool operator==(const FileStamp &) const = default;
};

FileStamp StampOf(const std::string &path);
/// Whether others have written something else into a file since it had the known stamp, or put
/// another one there. New times alone count only where its middle may change without its ends and
/// its size, so not for JPEG files. A file that is gone or locked counts as unchanged.
bool HasNewContent(const std::string &path, const FileStamp &known);

} // namespace Juv

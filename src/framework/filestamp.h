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
    /// now, as in a file that another computer has locked: then all else decides.
    int64_t content = 0;

    static FileStamp FromString(const std::string &text);
    std::string StringRepr() const;
    bool operator==(const FileStamp &other) const;
};

FileStamp StampOf(const std::string &path);
/// Whether there is a file with another content than the known one. New times alone don't count, as
/// far as the stamp can tell: of a file that isn't compressed, the middle may have changed.
bool HasNewContent(const std::string &path, const FileStamp &known);

} // namespace Juv

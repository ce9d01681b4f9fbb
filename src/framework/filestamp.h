#pragma once

#include <cstdint>
#include <string>

namespace Juv {

/// Tells whether a file is still what it was, by its size and the time of the last change.
struct FileStamp
{
    int64_t size = -1;    ///< below 0 when there is no file
    int64_t modified = 0; ///< in nanoseconds since 1970

    std::string StringRepr() const;
    bool operator==(const FileStamp &) const = default;
};

FileStamp StampOf(const std::string &path);

} // namespace Juv

#pragma once

#include <string>

namespace Juv {

/// How a call ended: code 0 means success, any other comes with a text for the user.
template <typename Code>
struct StatusTemplate
{
    Code code{};
    std::string message;

    bool IsOk() const { return code == Code{}; }
};

enum class ImageStatusCode {
    Ok = 0,
    Cancelled = 1,
    CannotOpen = 2,    ///< no such file, or no right to read it
    UnknownFormat = 3, ///< nothing that we can decode
    Damaged = 4,       ///< cut off or contradictory
    TooLarge = 5,      ///< beyond what can be held in memory
    NoPreview = 6,     ///< the file embeds no small picture
    UnsupportedCamera = 11,
    CannotWrite = 20,
    UnsupportedOutput = 21, ///< neither JPEG nor TIFF by its name
    DiskFull = 22,
    ChangedByOthers = 23, ///< the file that was to be replaced is a newer one
    Unanswered = 24,      ///< a share keeps silent: nobody knows yet whether the file was written
};

enum class ExifStatusCode {
    Ok = 0,
    CannotOpen = 2,
    Damaged = 4,
};

using ImageStatus = StatusTemplate<ImageStatusCode>;
using ExifStatus = StatusTemplate<ExifStatusCode>;

} // namespace Juv

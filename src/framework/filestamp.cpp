#include "filestamp.h"

#include "descriptor.h"
#include "fileformat.h"

#include <algorithm>
#include <functional>

#include <linux/magic.h>
#include <sys/stat.h>
#include <sys/vfs.h>
#include <unistd.h>

namespace Juv {

namespace {

int64_t nanoseconds(const struct statx_timestamp &time)
{
    constexpr int64_t kNanosecondsInSecond = 1'000'000'000;
    return time.tv_sec * kNanosecondsInSecond + time.tv_nsec;
}

/// Windows lets a file that replaces another inherit its creation time, and reports that only
/// later. An overlay recreates a file of its lower layer when that is opened for writing.
bool keepsCreationTime(const std::string &path)
{
    struct statfs disk = {};
    if (statfs(path.c_str(), &disk) != 0)
        return false;
    const auto type = uint32_t(disk.f_type);
    return type != SMB_SUPER_MAGIC && type != CIFS_SUPER_MAGIC && type != SMB2_SUPER_MAGIC &&
           type != OVERLAYFS_SUPER_MAGIC;
}

/// False on failure, not at the end of the file. Some shares return less at a time than requested.
bool readAt(int file, int64_t offset, char *bytes, size_t count)
{
    ssize_t read = 0;
    while (count > 0 && (read = pread(file, bytes, count, offset)) > 0) {
        offset += read;
        bytes += read;
        count -= read;
    }
    return read >= 0;
}

int64_t hashOfContent(int file, int64_t size)
{
    constexpr int64_t kStart = 256 << 10;
    constexpr int64_t kEnd = 64 << 10;
    std::string bytes(kStart + kEnd, '\0');
    const bool isRead = readAt(file, 0, bytes.data(), kStart) &&
                        readAt(file, std::max(kStart, size - kEnd), bytes.data() + kStart, kEnd);
    return isRead ? int64_t(std::hash<std::string>()(bytes)) : 0;
}

} // namespace

std::string FileStamp::StringRepr() const
{
    return std::to_string(size) + ' ' + std::to_string(modified) + ' ' + std::to_string(created) +
           ' ' + std::to_string(content);
}

FileStamp StampOf(const std::string &path)
{
    constexpr int kNow = AT_STATX_FORCE_SYNC; // or shares may return old facts
    constexpr unsigned int kFacts = STATX_TYPE | STATX_SIZE | STATX_MTIME | STATX_BTIME;
    struct statx facts = {};
    if (statx(AT_FDCWD, path.c_str(), kNow, kFacts, &facts) != 0 || !S_ISREG(facts.stx_mode))
        return {};
    const bool isBirthKnown = facts.stx_mask & STATX_BTIME && keepsCreationTime(path);
    return {int64_t(facts.stx_size), nanoseconds(facts.stx_mtime),
            isBirthKnown ? nanoseconds(facts.stx_btime) : 0,
            hashOfContent(Descriptor(path), int64_t(facts.stx_size))};
}

bool HasNewContent(const std::string &path, const FileStamp &known)
{
    FileStamp present = StampOf(path);
    if (present.content == 0)
        present.content = known.content; // the rest decides
    if (present.size < 0 || present == known)
        return false;
    return present.size != known.size || present.content != known.content ||
           GetFileFormat(path) != FileFormat::kJpeg;
}

} // namespace Juv

#include "filestamp.h"

#include "descriptor.h"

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

/// Windows lets a file that replaces another inherit its creation time, and tells so only later.
/// An overlay creates a file of its lower layer anew as soon as that is opened for writing.
bool keepsCreationTime(const std::string &path)
{
    struct statfs disk = {};
    if (statfs(path.c_str(), &disk) != 0)
        return false;
    const auto type = uint32_t(disk.f_type);
    return type != SMB_SUPER_MAGIC && type != CIFS_SUPER_MAGIC && type != SMB2_SUPER_MAGIC &&
           type != OVERLAYFS_SUPER_MAGIC;
}

/// Some shares give less at a time than they are asked for.
void readAt(int file, int64_t offset, char *bytes, size_t count)
{
    while (count > 0) {
        const ssize_t read = pread(file, bytes, count, offset);
        if (read <= 0)
            return;
        offset += read;
        bytes += read;
        count -= read;
    }
}

int64_t numberOfContent(const std::string &path, int64_t size)
{
    constexpr int64_t kStart = 256 << 10;
    constexpr int64_t kEnd = 64 << 10;
    const Descriptor file(path);
    std::string bytes(kStart + kEnd, '\0');
    readAt(file, 0, bytes.data(), kStart);
    readAt(file, std::max(kStart, size - kEnd), bytes.data() + kStart, kEnd);
    return int64_t(std::hash<std::string>()(bytes));
}

} // namespace

std::string FileStamp::StringRepr() const
{
    return std::to_string(size) + ' ' + std::to_string(modified) + ' ' + std::to_string(created) +
           ' ' + std::to_string(content);
}

FileStamp StampOf(const std::string &path)
{
    struct statx facts = {};
    if (statx(AT_FDCWD, path.c_str(), 0, STATX_SIZE | STATX_MTIME | STATX_BTIME, &facts) != 0)
        return {};
    const bool isBirthKnown = facts.stx_mask & STATX_BTIME && keepsCreationTime(path);
    return {int64_t(facts.stx_size), nanoseconds(facts.stx_mtime),
            isBirthKnown ? nanoseconds(facts.stx_btime) : 0,
            numberOfContent(path, int64_t(facts.stx_size))};
}

} // namespace Juv

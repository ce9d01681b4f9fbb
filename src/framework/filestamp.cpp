#include "filestamp.h"

#include <sys/stat.h>

namespace Juv {

std::string FileStamp::StringRepr() const
{
    return std::to_string(size) + ' ' + std::to_string(modified);
}

FileStamp StampOf(const std::string &path)
{
    constexpr int64_t kNanosecondsInSecond = 1'000'000'000;
    struct stat facts = {};
    if (stat(path.c_str(), &facts) != 0)
        return {};
    return {facts.st_size, facts.st_mtim.tv_sec * kNanosecondsInSecond + facts.st_mtim.tv_nsec};
}

} // namespace Juv

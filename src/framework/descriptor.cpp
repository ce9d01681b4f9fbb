#include "descriptor.h"

#include "imagejob.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <utility>
#include <vector>

#include <linux/limits.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace Juv {

Descriptor::Descriptor(const std::string &path, int flags, mode_t mode)
    : m_number(open(path.c_str(), flags | O_CLOEXEC | O_NONBLOCK, mode))
{
    struct stat facts = {};
    if (!IsOpen() || (fstat(m_number, &facts) == 0 && S_ISREG(facts.st_mode)))
        return;
    close(Release());
    errno = EINVAL;
}

Descriptor::~Descriptor()
{
    if (IsOpen())
        close(m_number);
}

int Descriptor::Release()
{
    return std::exchange(m_number, -1);
}

void Descriptor::Close()
{
    if (close(Release()) != 0)
        FailToWrite();
}

std::string PathOf(int file)
{
    return "/proc/self/fd/" + std::to_string(file);
}

static void copyAttributes(const std::string &from, int to)
{
    std::vector<char> names(std::max<ssize_t>(listxattr(from.c_str(), nullptr, 0), 0));
    names.resize(std::max<ssize_t>(listxattr(from.c_str(), names.data(), names.size()), 0));
    for (size_t i = 0; i < names.size(); i += std::strlen(&names[i]) + 1) {
        std::vector<char> value(XATTR_SIZE_MAX);
        const ssize_t size = getxattr(from.c_str(), &names[i], value.data(), value.size());
        if (size >= 0)
            fsetxattr(to, &names[i], value.data(), size, 0);
    }
}

void TakeRightsOf(const std::string &path, int file)
{
    struct stat model = {};
    if (stat(path.c_str(), &model) != 0)
        return;
    [[maybe_unused]] const bool isKept =
        fchown(file, model.st_uid, model.st_gid) == 0 || fchown(file, -1, model.st_gid) == 0;
    fchmod(file, model.st_mode);
    copyAttributes(path, file);
}

void FailToWrite()
{
    throw ImageError(ImageStatusCode::CannotWrite, std::strerror(errno));
}

} // namespace Juv

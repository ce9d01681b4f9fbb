#include "descriptor.h"

#include "imagejob.h"

#include <cerrno>
#include <cstring>
#include <utility>

#include <sys/stat.h>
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

void FailToWrite()
{
    throw ImageError(ImageStatusCode::CannotWrite, std::strerror(errno));
}

} // namespace Juv

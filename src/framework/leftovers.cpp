#include "leftovers.h"

#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include <sys/stat.h>
#include <unistd.h>

namespace Juv {

namespace fs = std::filesystem;

namespace {

/// Identifies the system that process ids belong to: other computers and containers have another
/// mark, and so has this computer after a restart. Empty when unknown.
const std::string &markOfSystem()
{
    static const std::string s_mark = [] {
        std::string start;
        std::ifstream("/proc/sys/kernel/random/boot_id") >> start;
        struct stat numbers = {};
        return !start.empty() && stat("/proc/self/ns/pid", &numbers) == 0
                   ? start + '-' + std::to_string(numbers.st_ino) + '-'
                   : std::string();
    }();
    return s_mark;
}

bool isWriterGone(const std::string &name)
{
    const size_t mark = markOfSystem().empty() ? std::string::npos : name.find(markOfSystem());
    if (mark == std::string::npos)
        return false;
    const pid_t writer = std::atoi(name.c_str() + mark + markOfSystem().size());
    return writer > 0 && kill(writer, 0) != 0 && errno == ESRCH;
}

} // namespace

std::string WriterMark()
{
    return markOfSystem().empty() ? "" : markOfSystem() + std::to_string(getpid()) + '-';
}

bool IsAbandoned(const std::string &path)
{
    if (isWriterGone(fs::path(path).filename()))
        return true;
    std::error_code error;
    const auto age = fs::file_time_type::clock::now() - fs::last_write_time(path, error);
    return !error && age > std::chrono::hours(24);
}

} // namespace Juv

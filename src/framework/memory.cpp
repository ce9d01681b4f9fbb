#include "memory.h"

#include <algorithm>
#include <fstream>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include <sys/resource.h>
#include <unistd.h>

namespace Juv {

namespace {

constexpr int64_t kNoLimit = std::numeric_limits<int64_t>::max();

/// The number behind a name in one of the kernel's tables, or the first one.
std::optional<int64_t> numberIn(const std::string &file, const std::string &name = {})
{
    std::ifstream table(file);
    for (std::string word; word != name && table >> word;) {
    }
    int64_t number = 0;
    return table >> number ? std::optional(number) : std::nullopt;
}

/// How much memory and swap is free.
struct Room
{
    int64_t memory = 0;
    int64_t swap = 0;
};

Room roomInSystem()
{
    const std::string table = "/proc/meminfo";   // in kilobytes
    constexpr int64_t kUnknown = kNoLimit >> 11; // leaves room to add the swap
    return {numberIn(table, "MemAvailable:").value_or(kUnknown) << 10,
            numberIn(table, "SwapFree:").value_or(0) << 10};
}

std::optional<Room> roomInGroup(const std::string &folder)
{
    const auto limit = numberIn(folder + "memory.max");
    if (!limit)
        return {};
    Room room{*limit - numberIn(folder + "memory.current").value_or(0), kNoLimit};
    for (const char *const cache : {"active_file", "inactive_file", "slab_reclaimable"})
        room.memory += numberIn(folder + "memory.stat", cache).value_or(0);
    if (const auto swap = numberIn(folder + "memory.swap.max"))
        room.swap = *swap - numberIn(folder + "memory.swap.current").value_or(0);
    return room;
}

/// Of the system, and of control groups with a limit: containers and services have one, as may any
/// group around theirs.
std::vector<Room> rooms()
{
    std::vector<Room> rooms{roomInSystem()};
    std::ifstream groups("/proc/self/cgroup");
    for (std::string line; std::getline(groups, line);) {
        if (!line.starts_with("0::"))
            continue;
        for (std::string group = line.substr(3); group.starts_with('/');
             group.resize(group.rfind('/'))) {
            if (const auto room = roomInGroup("/sys/fs/cgroup" + group + '/'))
                rooms.push_back({room->memory, std::min(room->swap, rooms.front().swap)});
        }
    }
    return rooms;
}

int64_t leftOfAddresses()
{
    rlimit limit{};
    if (getrlimit(RLIMIT_AS, &limit) != 0 || limit.rlim_cur == RLIM_INFINITY)
        return kNoLimit;
    return int64_t(limit.rlim_cur) - numberIn("/proc/self/statm").value_or(0) * getpagesize();
}

} // namespace

int64_t UsableMemory()
{
    static const int64_t s_bytes = int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / 2;
    return s_bytes;
}

int64_t FreeMemory()
{
    int64_t free = leftOfAddresses();
    for (const Room &room : rooms())
        free = std::min(free, room.memory);
    return std::max<int64_t>(0, free);
}

bool HasMemoryFor(int64_t bytes)
{
    constexpr int64_t kSmall = 64 << 20; // not worth a check, but some of them have to fit as well
    const auto fits = [bytes](const Room &room) {
        return bytes + kSmall <= room.memory + room.swap;
    };
    return bytes < kSmall || std::ranges::all_of(rooms(), fits);
}

} // namespace Juv

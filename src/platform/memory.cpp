#include "memory.h"

#include <QFile>

#include <algorithm>
#include <limits>

#include <sys/resource.h>
#include <unistd.h>

namespace {

constexpr qint64 kNoLimit = std::numeric_limits<qint64>::max();

/// The number after a name in one of the kernel's tables; nothing when it isn't there.
qint64 numberAfter(const QString &file, const QByteArray &name, qint64 absent)
{
    QFile table(file);
    if (!table.open(QIODevice::ReadOnly))
        return absent;
    for (const QByteArray &line : table.readAll().split('\n')) {
        bool isNumber = false;
        const qint64 number =
            line.mid(name.size()).simplified().split(' ').first().toLongLong(&isNumber);
        if (line.startsWith(name) && isNumber)
            return number;
    }
    return absent;
}

qint64 leftInSystem()
{
    return numberAfter("/proc/meminfo", "MemAvailable:", kNoLimit >> 10) << 10;
}

/// Containers and services may have a limit, as may any group around theirs.
qint64 leftInGroups()
{
    QFile groups("/proc/self/cgroup");
    if (!groups.open(QIODevice::ReadOnly))
        return kNoLimit;
    QString group = QString::fromLocal8Bit(groups.readAll()).section("0::", 1).section('\n', 0, 0);
    qint64 left = kNoLimit;
    for (; !group.isEmpty(); group.truncate(group.lastIndexOf('/'))) {
        const QString folder = "/sys/fs/cgroup" + group + '/';
        const qint64 limit = numberAfter(folder + "memory.max", {}, kNoLimit);
        if (limit == kNoLimit)
            continue;
        const qint64 cached = numberAfter(folder + "memory.stat", "inactive_file", 0);
        left = std::min(left, limit - numberAfter(folder + "memory.current", {}, 0) + cached);
    }
    return left;
}

qint64 leftOfAddresses()
{
    rlimit limit{};
    if (getrlimit(RLIMIT_AS, &limit) != 0 || limit.rlim_cur == RLIM_INFINITY)
        return kNoLimit;
    return qint64(limit.rlim_cur) - numberAfter("/proc/self/statm", {}, 0) * getpagesize();
}

} // namespace

qint64 freeMemory()
{
    return std::max<qint64>(0, std::min({leftInSystem(), leftInGroups(), leftOfAddresses()}));
}

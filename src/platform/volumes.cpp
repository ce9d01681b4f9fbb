#include "volumes.h"

#include "silentshares.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QFile>
#include <QStorageInfo>

#include <algorithm>
#include <filesystem>

// File managers mount all that the user opened in them at one place.
static constexpr char kGvfs[] = "fuse.gvfsd-fuse";
static constexpr char kKioFuse[] = "fuse.kio-fuse";
// Mounts something, mostly a share, as soon as it is touched.
static constexpr char kAutofs[] = "autofs";

static bool isNetworkFileSystem(const QByteArray &type, const QByteArray &source)
{
    static constexpr const char *kRemote[] = {"nfs",        "nfs4",        "cifs", "smb3", "smbfs",
                                              "fuse.sshfs", "fuse.rclone", "9p",   "ceph"};
    return std::find(std::begin(kRemote), std::end(kRemote), type) != std::end(kRemote) ||
           source.startsWith("http"); // davfs names no type of its own
}

bool isRemoteVolume(const QString &rootPath)
{
    const QStorageInfo volume(rootPath);
    // In a container it may be unknown what the root is on.
    return (!volume.isValid() && !QFile::exists(rootPath)) ||
           isNetworkFileSystem(volume.fileSystemType(), volume.device()) ||
           volume.fileSystemType() == kGvfs || volume.fileSystemType() == kKioFuse;
}

/// Blanks and the like are written as a backslash and three octal digits.
static QString unescapedPath(const QByteArray &text)
{
    QByteArray path;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] == '\\' && i + 3 < text.size()) {
            path += char(text.mid(i + 1, 3).toInt(nullptr, 8));
            i += 3;
        } else {
            path += text[i];
        }
    }
    return QFile::decodeName(path);
}

namespace {

struct Mount
{
    QString path;
    QByteArray type; // of the file system
    QByteArray source;
};

} // namespace

static QList<Mount> mountsIn(const QByteArray &mountInfo)
{
    QList<Mount> mounts;
    for (const QByteArray &line : mountInfo.split('\n')) {
        // 36 35 98:0 /mnt1 /mnt2 rw,noatime master:1 - ext3 /dev/root rw,errors=continue
        const qsizetype separator = line.indexOf(" - ");
        const QList<QByteArray> place = line.left(separator).split(' ');
        const QList<QByteArray> source = line.mid(separator + 3).split(' ');
        if (separator >= 0 && place.size() >= 5 && source.size() >= 2)
            mounts.append({unescapedPath(place[4]), source[0], source[1]});
    }
    return mounts;
}

static QByteArray mountInfo()
{
    QFile file("/proc/self/mountinfo");
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

QStringList mountedVolumes()
{
    return mountedVolumes(mountInfo());
}

QStringList mountedVolumes(const QByteArray &mountInfo)
{
    static const QStringList s_places{"/media/", "/run/media/", "/mnt/"};
    QStringList volumes{"/"};
    for (const Mount &mount : mountsIn(mountInfo)) {
        const bool isPluggedIn =
            mount.source.startsWith("/dev/") && !mount.source.startsWith("/dev/loop") &&
            std::any_of(s_places.begin(), s_places.end(),
                        [&](const QString &place) { return (mount.path + '/').startsWith(place); });
        if ((isPluggedIn || isNetworkFileSystem(mount.type, mount.source)) &&
            !volumes.contains(mount.path))
            volumes += mount.path;
    }
    return volumes;
}

/// Only their paths: to look at them may take a slow server.
static QStringList entriesOf(const QString &folder)
{
    QStringList entries;
    std::error_code error;
    std::filesystem::directory_iterator entry(QFile::encodeName(folder).toStdString(), error);
    for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error))
        entries += QFile::decodeName(entry->path().c_str());
    return entries;
}

/// A Windows server has several, and may be slow. So it is asked only once.
static QStringList sharesOf(const QString &server, QStringList known)
{
    known.removeIf([&](const QString &share) { return !share.startsWith(server + '/'); });
    return known.isEmpty() ? entriesOf(server) : known;
}

QStringList openedShares(const QStringList &known)
{
    return openedShares(mountInfo(), known);
}

QStringList openedShares(const QByteArray &mountInfo, const QStringList &known)
{
    QStringList shares;
    for (const Mount &mount : mountsIn(mountInfo)) {
        if (mount.type == kGvfs)
            shares += entriesOf(mount.path);
        if (mount.type != kKioFuse)
            continue;
        for (const QString &protocol : entriesOf(mount.path)) {
            if (protocol.endsWith("/trash"))
                continue;
            for (const QString &server : entriesOf(protocol))
                shares += protocol.endsWith("/smb") ? sharesOf(server, known) : QStringList(server);
        }
    }
    return shares;
}

/// Where the volume is mounted, links followed. Nothing for a path that isn't there, or on a volume
/// that keeps silent.
static QString mountPointOf(const QString &path, const QList<Mount> &mounts)
{
    const QString target = mayTouch(path) ? QFileInfo(path).canonicalFilePath() : QString();
    const auto isAbove = [&](const QString &folder) {
        return folder == "/" || (target + '/').startsWith(folder + '/');
    };
    QString found;
    for (const Mount &mount : mounts) {
        if (target.isEmpty() || !isAbove(mount.path) || mount.path.size() < found.size())
            continue;
        found = mount.path;
        if (mount.type == kGvfs)
            found = target.section('/', 0, found.count('/') + 1);
    }
    return found;
}

QString volumeOf(const QString &path)
{
    const QList<Mount> mounts = mountsIn(mountInfo());
    const QString mountPoint = mountPointOf(path, mounts);
    if (mountPoint.isEmpty())
        return {};
    // From the top, so that a slow volume is touched little.
    for (qsizetype end = 0; end >= 0; end = path.indexOf('/', end + 1)) {
        const QString folder = path.left(std::max<qsizetype>(end, 1));
        if (mountPointOf(folder, mounts) == mountPoint)
            return folder;
    }
    return path;
}

/// Whether it depends on a server, or on a program that reaches one.
static bool isShare(const Mount &mount)
{
    return isNetworkFileSystem(mount.type, mount.source) || mount.type.startsWith("fuse.") ||
           mount.type == "fuse" || mount.type == kAutofs;
}

/// File managers show all their shares at one place, each some folders below it.
static int depthOfShare(const QByteArray &type, const QStringList &pathInMount)
{
    if (type == kKioFuse) // protocol and server; those of Windows have several shares
        return pathInMount.value(0) == "smb" ? 3 : 2;
    return type == kGvfs ? 1 : 0;
}

static QString shareOf(const QString &path, const QList<Mount> &mounts)
{
    constexpr int kMostLinks = 40; // as the system has it
    QString folder;                // without links
    QStringList rest = QDir().absoluteFilePath(path).split('/', Qt::SkipEmptyParts);
    for (int links = 0; !rest.isEmpty() && links <= kMostLinks;) {
        const QString name = rest.takeFirst();
        const QString above = folder;
        if (name == "..")
            folder.truncate(std::max<qsizetype>(folder.lastIndexOf('/'), 0));
        if (name == "." || name == "..")
            continue;
        folder += '/' + name;
        // The last one covers others at the same place.
        const auto mount = std::find_if(mounts.rbegin(), mounts.rend(),
                                        [&](const Mount &one) { return one.path == folder; });
        if (mount != mounts.rend() && isShare(*mount))
            return (QStringList(folder) + rest.mid(0, depthOfShare(mount->type, rest))).join('/');

        std::error_code error;
        const std::filesystem::path target =
            std::filesystem::read_symlink(QFile::encodeName(folder).toStdString(), error);
        if (error)
            continue;
        ++links;
        folder = target.is_absolute() ? QString() : above;
        rest = QFile::decodeName(target.c_str()).split('/', Qt::SkipEmptyParts) + rest;
    }
    return {};
}

QString shareOf(const QString &path)
{
    // Read only now and then, as many files are often looked at in a row.
    thread_local QList<Mount> s_mounts;
    thread_local QDeadlineTimer s_end;
    if (s_end.hasExpired()) {
        s_mounts = mountsIn(mountInfo());
        s_end.setRemainingTime(100);
    }
    return shareOf(path, s_mounts);
}

QString shareOf(const QString &path, const QByteArray &mountInfo)
{
    return shareOf(path, mountsIn(mountInfo));
}

QStringList mountedShares()
{
    QStringList shares;
    for (const Mount &mount : mountsIn(mountInfo())) {
        if (isShare(mount) && mount.type != kAutofs)
            shares += mount.path;
    }
    return shares;
}

#include "volumes.h"

#include <QFile>
#include <QStorageInfo>

#include <algorithm>

static bool isRemoteFileSystemType(const QByteArray &type)
{
    static constexpr const char *kRemote[] = {"nfs",        "nfs4",  "cifs",       "smb3", "smbfs",
                                              "fuse.sshfs", "davfs", "fuse.davfs", "9p",   "ceph"};
    return std::find(std::begin(kRemote), std::end(kRemote), type) != std::end(kRemote);
}

bool isRemoteVolume(const QString &rootPath)
{
    const QStorageInfo volume(rootPath);
    return !volume.isValid() || isRemoteFileSystemType(volume.fileSystemType()) ||
           volume.fileSystemType() == "fuse.gvfsd-fuse";
}

QStringList mountedVolumes()
{
    QFile file("/proc/self/mountinfo");
    return file.open(QIODevice::ReadOnly) ? mountedVolumes(file.readAll()) : QStringList("/");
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

QStringList mountedVolumes(const QByteArray &mountInfo)
{
    static const QStringList s_places{"/media/", "/run/media/", "/mnt/"};
    QStringList volumes{"/"};
    for (const QByteArray &line : mountInfo.split('\n')) {
        // 36 35 98:0 /mnt1 /mnt2 rw,noatime master:1 - ext3 /dev/root rw,errors=continue
        const qsizetype separator = line.indexOf(" - ");
        const QList<QByteArray> place = line.left(separator).split(' ');
        const QList<QByteArray> source = line.mid(separator + 3).split(' ');
        if (separator < 0 || place.size() < 5 || source.size() < 2)
            continue;
        const QString path = unescapedPath(place[4]);
        const bool isPluggedIn =
            source[1].startsWith("/dev/") && !source[1].startsWith("/dev/loop") &&
            std::any_of(s_places.begin(), s_places.end(),
                        [&](const QString &place) { return (path + '/').startsWith(place); });
        if ((isPluggedIn || isRemoteFileSystemType(source[0])) && !volumes.contains(path))
            volumes += path;
    }
    return volumes;
}

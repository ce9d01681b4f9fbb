#include "volumes.h"

#include <QStorageInfo>

#include <algorithm>

bool isRemoteVolume(const QString &rootPath)
{
    static constexpr const char *kRemote[] = {"nfs",        "nfs4",  "cifs",       "smb3", "smbfs",
                                              "fuse.sshfs", "davfs", "fuse.davfs", "9p"};
    const QStorageInfo volume(rootPath);
    if (!volume.isValid())
        return true;
    return std::find(std::begin(kRemote), std::end(kRemote), volume.fileSystemType()) !=
           std::end(kRemote);
}

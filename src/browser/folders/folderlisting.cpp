#include "folderlisting.h"

#include "platform/volumes.h"

#include <QDirIterator>
#include <QStorageInfo>

FolderListing listFolders(const QString &path)
{
    const QFileInfo folder(path);
    FolderListing listing{.folders = {},
                          .modified = folder.lastModified(),
                          .isWritable = folder.isWritable(),
                          .isRemote = isRemoteVolume(path)};
    QDirIterator entries(path, QDir::Dirs | QDir::NoDotAndDotDot);
    while (entries.hasNext()) {
        const QFileInfo entry = entries.nextFileInfo();
        listing.folders.insert(entry.fileName() + '/', entry.birthTime());
    }
    return listing;
}

VolumeInfo volumeInfo(const QString &path)
{
    return {QStorageInfo(path).name(), isRemoteVolume(path)};
}

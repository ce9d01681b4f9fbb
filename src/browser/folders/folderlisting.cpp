#include "folderlisting.h"

#include "platform/volumes.h"
#include "utils/filehelpers.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QStorageInfo>

FolderListing listFolders(const QString &path)
{
    FolderListing listing{.folders = {},
                          .modified = QFileInfo(path).lastModified(),
                          .isRemote = isRemoteVolume(path)};
    QDirIterator entries(path, QDir::Dirs | QDir::NoDotAndDotDot);
    while (entries.hasNext()) {
        const QFileInfo folder = entries.nextFileInfo();
        const QString name = JUV_NAMESPACE::getFolderLocalizedDisplayName(folder.filePath());
        listing.folders << FolderListing::Folder{folder.fileName() + '/',
                                                 name.isEmpty() ? folder.fileName() : name};
    }
    return listing;
}

VolumeInfo volumeInfo(const QString &path)
{
    const QString label = QStorageInfo(path).name();
    return {label.isEmpty() ? volumeName(path) : label, isRemoteVolume(path)};
}

QString volumeName(const QString &path)
{
    const QString name = path.section('/', -1, -1, QString::SectionSkipEmpty);
    return name.isEmpty() ? QCoreApplication::translate("CustomFileSystemModel", "File system")
                          : name;
}

#pragma once

#include <QDateTime>
#include <QList>
#include <QString>

// What the folder tree asks the disk for. Slow disks take their time: not for the interface's
// thread.

struct FolderListing
{
    struct Folder
    {
        QString name; ///< ends with a slash
        QString displayName;
    };
    QList<Folder> folders;
    QDateTime modified; ///< when something in the folder last came or went
    bool isRemote = false;
};

/// The sub-folders of a folder, without hidden ones. A folder that can't be read has none.
FolderListing listFolders(const QString &path);

struct VolumeInfo
{
    QString displayName;
    bool isRemote = false;
};
VolumeInfo volumeInfo(const QString &path);
/// The name that a volume has until more is known.
QString volumeName(const QString &path);

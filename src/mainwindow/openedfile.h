#pragma once

#include "browser/watching/filewatcherobserver.h"
#include "framework/filestamp.h"
#include "utils/singleshottimer.h"

class IProcessEngine;

/// The file of the opened picture. Others may rename, replace or change it at any time.
class OpenedFile : public QObject
{
    Q_OBJECT

public:
    /// A host finds its picture only at the path that it gave, so with a host the path never
    /// changes.
    OpenedFile(IProcessEngine &engine, bool hasHost, QObject *parent);

    /// Where the file is now; empty when no picture is open.
    QString path() const;
    bool isAt(const QString &path) const;
    /// The file as we last read or wrote it.
    const Juv::FileStamp &stamp() const { return m_stamp; }

signals:
    /// The file has another path now, or the same one again after its folder was gone.
    void moved(const QString &formerPath);

private:
    void watchFolder();
    void moveTo(const QString &path);
    void onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void onFolderRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder);
    void findFolder();
    void returnToFormerPath();

    IProcessEngine &m_engine;
    Juv::FileStamp m_stamp;
    CFileWatcherObserver m_watcher; // of its folder
    SingleshotTimer m_search{1000}; // for that, while it is gone
    QString m_formerPath;           // if it was renamed
};

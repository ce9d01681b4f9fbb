#pragma once

#include "browser/watching/filewatcherobserver.h"
#include "framework/filestamp.h"

class IProcessEngine;

/// The file of the opened picture. Others may rename, replace or change it at any time.
class OpenedFile : public QObject
{
    Q_OBJECT

public:
    /// A host finds its picture only under the name that it gave.
    OpenedFile(IProcessEngine &engine, bool hasHost, QObject *parent);

    /// Where the file is now; empty when no picture is open.
    QString path() const;
    bool isAt(const QString &path) const;
    /// To be called again when its folder was gone and is back.
    void watch();

    /// The file as we last read or wrote it.
    const Juv::FileStamp &stamp() const { return m_stamp; }

signals:
    void moved(const QString &former);

private:
    void moveTo(const QString &path);
    void onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void returnToFormerPath();

    IProcessEngine &m_engine;
    const bool m_hasHost;
    CFileWatcherObserver m_watcher; // of its folder
    Juv::FileStamp m_stamp;
    QString m_formerPath; // if it was renamed
};

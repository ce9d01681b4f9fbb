#include "openedfile.h"

#include "bridge/imageformats.h"
#include "platform/silentshares.h"
#include "processing/iprocessengine.h"
#include "utils/filehelpers.h"

#include <QDir>

using namespace JUV_NAMESPACE;

OpenedFile::OpenedFile(IProcessEngine &engine, bool hasHost, QObject *parent)
    : QObject(parent), m_engine(engine)
{
    connect(&engine, &IProcessEngine::fileOpenCompleted, this, [this](bool success) {
        m_stamp = success ? m_engine.image()->fileStamp() : Juv::FileStamp();
        m_formerPath.clear();
    });
    connect(&engine, &IProcessEngine::fileWritten, this,
            [this](const QString &path, const Juv::FileStamp &file) {
                if (isAt(path))
                    m_stamp = file;
            });
    if (hasHost)
        return;
    using Observer = CFileWatcherObserver;
    connect(&engine, &IProcessEngine::fileOpenCompleted, this, &OpenedFile::watchFolder);
    connect(&m_watcher, &Observer::fileRenamed, this, &OpenedFile::onFileRenamed);
    connect(&m_watcher, &Observer::fileChanged, this, [this](const QFileInfo &file) {
        // A missing folder is reported next, and says more.
        if (isAt(file.filePath()) && isFolder(QFileInfo(path()).path()))
            returnToFormerPath();
    });
    connect(&m_watcher, &Observer::folderWasRenamed, this, &OpenedFile::onFolderRenamed);
    connect(&m_watcher, &Observer::folderWasRemoved, this, &OpenedFile::findFolder);
    connect(&m_search, &QTimer::timeout, this, &OpenedFile::findFolder);
}

QString OpenedFile::path() const
{
    return m_engine.currentFilePath();
}

bool OpenedFile::isAt(const QString &path) const
{
    // Thousands of files may change at once. The disk is only read for one of the same name.
    return QFileInfo(path).fileName() == QFileInfo(this->path()).fileName() &&
           normalizedFilePath(path) == normalizedFilePath(this->path());
}

void OpenedFile::watchFolder()
{
    m_search.stop();
    const QString path = this->path();
    m_watcher.setFolders(path.isEmpty() ? QStringList() : QStringList(QFileInfo(path).path()));
}

void OpenedFile::moveTo(const QString &path)
{
    const QString formerPath = this->path();
    if (formerPath.isEmpty())
        return; // the picture was closed
    m_engine.setCurrentFilePath(path);
    m_formerPath = formerPath;
    watchFolder();
    emit moved(formerPath);
}

void OpenedFile::onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile)
{
    if (!isAt(oldFile.filePath()))
        return;
    const QFileInfo file(newFile.filePath()); // `newFile` may remember that it didn't exist
    // A missing one may have been renamed again, which is reported next.
    if (CeUtils::fileFormatOf(file, false) != Juv::FileFormat::kNone || !file.exists())
        moveTo(file.filePath());
}

void OpenedFile::onFolderRenamed(const QFileInfo &, const QFileInfo &newFolder)
{
    moveTo(QDir(newFolder.filePath()).filePath(QFileInfo(path()).fileName()));
}

/// The folder of the open picture may come back, for example with its disk.
void OpenedFile::findFolder()
{
    if (path().isEmpty())
        return;
    m_search.start();
    if (isFolder(QFileInfo(path()).path()))
        moveTo(path());
    else
        returnToFormerPath();
}

/// Some programs move a file or folder away, put a new one in its place, and delete the old. When
/// that takes long, the picture has followed the old one.
void OpenedFile::returnToFormerPath()
{
    if (mayTouch(m_formerPath) && QFileInfo::exists(m_formerPath) && !QFileInfo::exists(path()))
        moveTo(m_formerPath);
}

#include "openedfile.h"

#include "bridge/imageformats.h"
#include "platform/answering.h"
#include "processing/iprocessengine.h"
#include "utils/filehelpers.h"

using namespace JUV_NAMESPACE;

OpenedFile::OpenedFile(IProcessEngine &engine, bool hasHost, QObject *parent)
    : QObject(parent), m_engine(engine), m_hasHost(hasHost)
{
    connect(&engine, &IProcessEngine::fileOpenCompleted, this, [this](bool success) {
        m_stamp = success ? m_engine.image()->fileStamp() : Juv::FileStamp();
        m_formerPath.clear();
        watch();
    });
    connect(&engine, &IProcessEngine::fileWritten, this,
            [this](const QString &path, const Juv::FileStamp &file) {
                if (isAt(path))
                    m_stamp = file;
            });
    using Observer = CFileWatcherObserver;
    connect(&m_watcher, &Observer::fileRenamed, this, &OpenedFile::onFileRenamed);
    connect(&m_watcher, &Observer::folderWasRenamed, this,
            [this](const QFileInfo &, const QFileInfo &folder) {
                if (!path().isEmpty())
                    moveTo(folder.filePath() + '/' + QFileInfo(path()).fileName());
            });
    connect(&m_watcher, &Observer::folderWasRemoved, this, &OpenedFile::returnToFormerPath);
    connect(&m_watcher, &Observer::fileChanged, this, [this](const QFileInfo &file) {
        if (!m_formerPath.isEmpty() && isAt(file.filePath()))
            returnToFormerPath();
    });
}

QString OpenedFile::path() const
{
    return m_engine.currentFilePath();
}

bool OpenedFile::isAt(const QString &path) const
{
    // Thousands of files may change at once; the disk is asked only about one of the same name.
    return QFileInfo(path).fileName() == QFileInfo(this->path()).fileName() &&
           normalizedFilePath(path) == normalizedFilePath(this->path());
}

void OpenedFile::watch()
{
    const QString path = this->path();
    m_watcher.setFolders(path.isEmpty() ? QStringList() : QStringList(QFileInfo(path).path()));
}

void OpenedFile::moveTo(const QString &path)
{
    const QString former = this->path();
    m_engine.setCurrentFilePath(path);
    m_formerPath = former;
    watch();
    emit moved(former);
}

void OpenedFile::onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile)
{
    if (m_hasHost || !isAt(oldFile.filePath()))
        return;
    const QFileInfo file(newFile.filePath()); // the other may remember that it didn't exist
    // A missing one may be on its way to another name, which is told next.
    const bool isPicture =
        CeUtils::fileFormatOf(file, false) != Juv::FileFormat::kNone || !file.exists();
    if (isPicture)
        moveTo(file.filePath());
}

/// Some programs move a file or folder away, put a new one in its place, and delete the old. When
/// that takes long, the picture has followed the old one.
void OpenedFile::returnToFormerPath()
{
    if (!m_formerPath.isEmpty() && mayTouch(m_formerPath) && QFileInfo::exists(m_formerPath) &&
        !QFileInfo::exists(path()))
        moveTo(m_formerPath);
}

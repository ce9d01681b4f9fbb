#include "picturefiles.h"

#include "bridge/imageformats.h"
#include "bridge/juvimagewrapper.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/undocontroller.h"
#include "framework/progress.h"
#include "kit/messagebox.h"
#include "kit/nativedialogs.h"
#include "processing/iprocessengine.h"
#include "utils/excludeuserinput.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QGuiApplication>
#include <QMainWindow>
#include <QStandardPaths>
#include <QThread>

using namespace JUV_NAMESPACE;

namespace {

const QString kRecentFolderKey = QStringLiteral("mw.recentFolder");
const QString kLastSaveDirKey = QStringLiteral("JuvLastSaveDir");

// Keeps the window painted while a picture loads, without letting the user act on it.
class LoadProgress : public Juv::Progress
{
public:
    LoadProgress() : m_filter(QCoreApplication::instance())
    {
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
    ~LoadProgress() override { QGuiApplication::restoreOverrideCursor(); }

    void AddCurrentProgress(double increment) override
    {
        Progress::AddCurrentProgress(increment);
        if (QThread::currentThread() == m_filter.thread())
            QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }

private:
    CExcludeUserInpuEventsFilter m_filter;
};

CJuvImageWrapperPtr loadPicture(const QString &path, QString *reason)
{
    const Juv::FileFormat format = CeUtils::fileFormatOf(QFileInfo(path), true);
    if (format == Juv::FileFormat::kNone)
        return nullptr;
    using Picture = CJuvImageWrapper;
    LoadProgress progress;
    return Picture::createFromFile(
        path, {Picture::LogFailures | Picture::CheckSupport | Picture::AskEngine},
        Picture::LoadKind::Full, format, &progress, reason);
}

QString openFilter()
{
    const QStringList patterns = CeUtils::nameFiltersFromExtensions(
        CeUtils::extensionsForFormats(CeUtils::editableFileFormats()));
    return FileDialogUtils::imageFilesOpenFilterString(
        QCoreApplication::translate("FileDialogUtils", "Image files"), patterns.join(' '));
}

QString folderToSaveIn(const QString &openedFile)
{
    const QStringList candidates{
        CSettings().value(kLastSaveDirKey).toString(), QFileInfo(openedFile).path(),
        QStandardPaths::writableLocation(QStandardPaths::PicturesLocation)};
    for (const QString &folder : candidates) {
        if (!folder.isEmpty() && QFileInfo(folder).isDir())
            return folder;
    }
    return QDir::homePath();
}

} // namespace

PictureFiles::PictureFiles(const WindowContext &context)
    : QObject(&context.window),
      m_context(context),
      m_lastUsedPictureDir(
          CSettings()
              .value(kRecentFolderKey, CStorageLocation::getSamplePicturesLocation())
              .toString())
{
    connect(&m_context.engine, &IProcessEngine::processingFinished, this,
            [this] { setPictureChanged(m_context.engine.isPictureChanged()); });
}

PictureFiles::~PictureFiles()
{
    CSettings().setValue(kRecentFolderKey, m_lastUsedPictureDir);
}

void PictureFiles::setPictureChanged(bool changed)
{
    m_changed = changed;
    emit pictureChangedChanged(changed);
}

// ---- Opening

void PictureFiles::resetBeforeOpen()
{
    m_context.engine.resetBeforeOpen();
    emit aboutToReset();
    m_context.corrections.resetForNewImage();
    CUndoController::instance().resetUndoStack();
    setPictureChanged(false);
}

bool PictureFiles::openFile(const QString &path, bool addToRecentFiles)
{
    QString reason;
    const CJuvImageWrapperPtr picture = loadPicture(path, &reason);
    if (!picture) {
        CMessageBox::warning(
            &m_context.window,
            reason.isEmpty() ? tr("Sorry, but this file type is not supported. Please, try again.")
                             : reason);
        return false;
    }
    resetBeforeOpen();
    if (!m_context.engine.openImage(picture, m_context.mode)) {
        CMessageBox::warning(&m_context.window, tr("Sorry, file could not be opened"));
        return false;
    }
    emit captionChanged();
    emit pictureOpened(path, addToRecentFiles);
    return true;
}

bool PictureFiles::saveOldAndOpenNewFile(const QString &path, bool addToRecentFiles)
{
    if (!m_context.isStandalone() || !saveOrDiscardChanges())
        return false;
    const QString chosen =
        path.isEmpty()
            ? CNativeDialogs::instance().getOpenFileName(&m_context.window, tr("Open Image"),
                                                         m_lastUsedPictureDir, openFilter())
            : path;
    if (chosen.isEmpty())
        return true;
    m_lastUsedPictureDir = QFileInfo(chosen).path();
    return openFile(chosen, addToRecentFiles);
}

void PictureFiles::onOpenedFileRenamed(const QString &newPath)
{
    m_context.engine.setCurrentFilePath(newPath);
    emit captionChanged();
}

// ---- Closing

bool PictureFiles::saveOrDiscardChanges()
{
    if (!isPictureChanged())
        return true;
    switch (CMessageBox::saveDiscardCancelMessage(
        &m_context.window, tr("The picture has been modified. Do you want to save changes?"))) {
    case QMessageBox::Save:
        return saveOpenedFileAs();
    case QMessageBox::Cancel:
        return false;
    default:
        return true;
    }
}

bool PictureFiles::closeOpenedFile()
{
    if (!m_context.isStandalone() || !saveOrDiscardChanges())
        return false;
    resetBeforeOpen();
    emit captionChanged();
    emit pictureClosed();
    return true;
}

PictureFiles::Answer PictureFiles::saveImageBeforeClosing()
{
    return saveOrDiscardChanges() ? QMessageBox::Discard : QMessageBox::Cancel;
}

// ---- Saving

bool PictureFiles::saveOpenedFile()
{
    return saveImageToFile(m_context.engine.currentFilePath());
}

bool PictureFiles::saveOpenedFileAs(const QString &suffix)
{
    if (!m_context.engine.isPictureLoaded())
        return false;
    const QFileInfo opened(m_context.engine.currentFilePath());
    const Juv::FileFormat format = m_context.engine.inputFormat() == Juv::FileFormat::kTiff
                                       ? Juv::FileFormat::kTiff
                                       : Juv::FileFormat::kJpeg;
    const QString ownSuffix = CeUtils::extensionsForFormat(format).value(0);
    const QString name = opened.completeBaseName().isEmpty()
                             ? QStringLiteral("Untitled")
                             : opened.completeBaseName() + "_JuvOT" + ownSuffix;
    QString filter = FileDialogUtils::filterForSuffix(suffix.isEmpty() ? ownSuffix : suffix);
    const QString path = CNativeDialogs::instance().getSaveFileName(
        &m_context.window, tr("Save File As"), folderToSaveIn(opened.filePath()) + '/' + name,
        FileDialogUtils::saveFilesFilter(), &filter);
    if (path.isEmpty() || !saveImageToFile(path))
        return false;
    CSettings().setValue(kLastSaveDirKey, QFileInfo(path).absolutePath());
    return true;
}

bool PictureFiles::saveImageToFile(const QString &path)
{
    if (!m_context.engine.saveOpenedFileSync(path, 100, false, false))
        return false;
    setPictureChanged(false);
    return true;
}

#include "picturefiles.h"

#include "bridge/imageformats.h"
#include "bridge/juvimagewrapper.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/undocontroller.h"
#include "framework/progress.h"
#include "kit/messagebox.h"
#include "kit/nativedialogs.h"
#include "picturesaving.h"
#include "processing/iprocessengine.h"
#include "utils/excludeuserinput.h"
#include "utils/filehelpers.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QGuiApplication>
#include <QMainWindow>
#include <QThread>

using namespace JUV_NAMESPACE;

namespace {

const QString kRecentFolderKey = QStringLiteral("mw.recentFolder");

// What the engine tells by `processingError`.
constexpr int kNoError = 0;
constexpr int kCancelled = 3;
constexpr int kPerspectiveFailed = 7;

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

} // namespace

class PictureFiles::Busy
{
public:
    explicit Busy(PictureFiles &files) : m_files(files) { ++m_files.m_busy; }
    ~Busy()
    {
        if (--m_files.m_busy == 0 && m_files.m_postponed)
            QMetaObject::invokeMethod(&m_files, std::exchange(m_files.m_postponed, {}),
                                      Qt::QueuedConnection);
    }
    Busy(const Busy &) = delete;
    Busy &operator=(const Busy &) = delete;

private:
    PictureFiles &m_files;
};

PictureFiles::PictureFiles(const WindowContext &context)
    : QObject(&context.window),
      m_context(context),
      m_saving(new PictureSaving(context)),
      m_lastUsedPictureDir(
          CSettings()
              .value(kRecentFolderKey, CStorageLocation::getSamplePicturesLocation())
              .toString())
{
    const IProcessEngine *engine = &m_context.engine;
    connect(engine, &IProcessEngine::processingFinished, this, &PictureFiles::onProcessingFinished);
    connect(engine, &IProcessEngine::processingError, this, &PictureFiles::onProcessingError);
    connect(m_saving, &PictureSaving::resultsChanged, this, &PictureFiles::pictureChangedChanged);
}

PictureFiles::~PictureFiles()
{
    CSettings().setValue(kRecentFolderKey, m_lastUsedPictureDir);
}

bool PictureFiles::isPictureChanged() const
{
    return m_shown && m_context.engine.isPictureChanged();
}

bool PictureFiles::isPostponed(std::function<void()> action)
{
    if (m_busy > 0)
        m_postponed = std::move(action);
    return m_busy > 0;
}

// ---- Opening

void PictureFiles::resetBeforeOpen()
{
    m_context.engine.resetBeforeOpen();
    m_shown = false;
    emit aboutToReset();
    m_context.corrections.resetForNewImage();
    CUndoController::instance().resetUndoStack();
    emit captionChanged();
    emit pictureChangedChanged();
}

bool PictureFiles::openFile(const QString &path, bool addToRecentFiles)
{
    if (isPostponed([=, this] { saveOldAndOpenNewFile(path, addToRecentFiles); }))
        return false;
    const Busy busy(*this);
    QString reason;
    const CJuvImageWrapperPtr picture = loadPicture(path, &reason);
    if (!picture) {
        if (reason.isEmpty())
            showUnsupportedMessage();
        else
            CMessageBox::warning(&m_context.window, reason);
        return false;
    }
    return openPicture(picture, addToRecentFiles);
}

bool PictureFiles::openPicture(const CJuvImageWrapperPtr &picture, bool addToRecentFiles)
{
    resetBeforeOpen();
    if (!m_context.engine.openImage(picture, m_context.mode)) {
        CMessageBox::warning(&m_context.window, tr("Sorry, file could not be opened"));
        return false;
    }
    emit captionChanged();
    emit pictureOpened(picture->filePath(), addToRecentFiles);
    return true;
}

bool PictureFiles::saveOldAndOpenNewFile(const QString &path, bool addToRecentFiles)
{
    if (!m_context.isStandalone() ||
        isPostponed([=, this] { saveOldAndOpenNewFile(path, addToRecentFiles); }))
        return false;
    QString chosen = path;
    {
        const Busy busy(*this);
        if (askAboutChanges() == Changes::Kept)
            return false;
        if (chosen.isEmpty())
            chosen = CNativeDialogs::instance().getOpenFileName(&m_context.window, tr("Open Image"),
                                                                m_lastUsedPictureDir, openFilter());
    }
    if (chosen.isEmpty())
        return true;
    m_lastUsedPictureDir = QFileInfo(chosen).path();
    return openFile(chosen, addToRecentFiles);
}

void PictureFiles::showUnsupportedMessage()
{
    CMessageBox::warning(&m_context.window,
                         tr("Sorry, but this file type is not supported. Please, try again."));
}

void PictureFiles::onFileRenamed(const QString &oldPath, const QString &newPath)
{
    if (normalizedFilePath(oldPath) != normalizedFilePath(m_context.engine.currentFilePath()))
        return;
    m_context.engine.setCurrentFilePath(newPath);
    emit captionChanged();
}

void PictureFiles::onProcessingFinished()
{
    if (!m_shown && m_context.engine.isPictureLoaded()) {
        m_shown = true;
        CUndoController::instance().createUndoCommand(); // what the history begins with
        emit pictureShown();
    }
    emit pictureChangedChanged();
}

// ---- Closing

PictureFiles::Changes PictureFiles::askAboutChanges()
{
    // What an open tool did counts, too, and would be missing in the file.
    m_context.corrections.applyCurrentCorrection();
    if (!isPictureChanged())
        return Changes::Discarded;
    const QString question = tr("The picture has been modified. Do you want to save changes?");
    switch (CMessageBox::saveDiscardCancelMessage(&m_context.window, question)) {
    case QMessageBox::Save:
        // A host finds the picture only where it is.
        return (m_context.isStandalone() ? m_saving->saveAs() : m_saving->save()) ? Changes::Saved
                                                                                  : Changes::Kept;
    case QMessageBox::Cancel:
        return Changes::Kept;
    default:
        return Changes::Discarded;
    }
}

bool PictureFiles::closeOpenedFile()
{
    if (!m_context.isStandalone() || isPostponed([this] { closeOpenedFile(); }))
        return false;
    const Busy busy(*this);
    if (askAboutChanges() == Changes::Kept)
        return false;
    resetBeforeOpen();
    emit pictureClosed();
    return true;
}

bool PictureFiles::prepareToQuit()
{
    if (isPostponed([this] { m_context.window.close(); }))
        return false;
    const Busy busy(*this);
    // What waits is given up only when nothing can keep the window open any more.
    const bool giveUpWaiting = m_saving->hasUnsavedFiles();
    if (giveUpWaiting && !m_saving->askToQuitWithoutSaving())
        return false;
    switch (askAboutChanges()) {
    case Changes::Kept:
        return false;
    case Changes::Saved:
        return m_saving->finishBeforeQuitting();
    case Changes::Discarded:
        if (giveUpWaiting)
            m_saving->cancel();
        return true;
    }
    return true;
}

// ---- Errors of the engine

void PictureFiles::onProcessingError(int errorCode)
{
    if (errorCode == kNoError || errorCode == kCancelled || m_showingError ||
        isPostponed([=, this] { onProcessingError(errorCode); }))
        return;
    m_showingError = true;
    if (m_shown) {
        showProcessingError(errorCode);
        CUndoController::instance().removeLastStep();
    } else {
        CMessageBox::critical(&m_context.window, tr("Sorry, file could not be opened"));
        closeOpenedFile();
    }
    m_showingError = false;
}

void PictureFiles::showProcessingError(int errorCode)
{
    QString text = tr("Image can not be processed with current parameters");
    if (errorCode == kPerspectiveFailed)
        text = tr("Perspective correction cannot be applied from current anchor points location");
    else if (CUndoController::instance().stack()->undoText() ==
             "Activate auto distortion correction")
        text = tr("%1 cannot find the EXIF data it needs in this file. It is probably not the "
                  "original image file.")
                   .arg("Juv Orthane");
    else
        writeLog('E', "CMainWindow::onImageProcessingError",
                 QStringLiteral("Unhandled processing error, code = %1").arg(errorCode));
    CMessageBox::critical(&m_context.window, text);
}

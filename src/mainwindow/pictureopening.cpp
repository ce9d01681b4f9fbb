#include "pictureopening.h"

#include "bridge/enginevalues.h"
#include "bridge/imageformats.h"
#include "bridge/juvimagewrapper.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/undocontroller.h"
#include "kit/messagebox.h"
#include "kit/nativedialogs.h"
#include "loadinglabel.h"
#include "picturesaving.h"
#include "platform/silentshares.h"
#include "processing/enginestate.h"
#include "processing/iprocessengine.h"
#include "processing/rendering.h"
#include "utils/background.h"
#include "utils/filehelpers.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <malloc.h>

using namespace JUV_NAMESPACE;

namespace {

const QString kRecentFolderKey = QStringLiteral("mw.recentFolder");

bool hasAutomaticDistortion(const QByteArray &engineState)
{
    const auto state = Processing::EngineState::fromBytes(engineState);
    return state && CeUtils::usesCalibration(state->parameters);
}

bool startsAutomaticDistortion(const CUndoCommand &step, const QString &engine)
{
    return hasAutomaticDistortion(step.finalState().value(engine)) &&
           !hasAutomaticDistortion(step.initialState().value(engine));
}

/// Whether the file has changed since it was read, mostly because the program was still saving it.
bool isFileNewer(const CJuvImageWrapper &picture)
{
    return mayTouch(picture.filePath()) &&
           Juv::HasNewContent(picture.filePath().toStdString(), picture.fileStamp());
}

QString openFilter()
{
    const QStringList patterns = CeUtils::nameFiltersFromExtensions(
        CeUtils::extensionsForFormats(CeUtils::editableFileFormats()));
    return FileDialogUtils::imageFilesOpenFilterString(
        QCoreApplication::translate("FileDialogUtils", "Image files"), patterns.join(' '));
}

} // namespace

PictureOpening::PictureOpening(QWidget &window, QWidget &pages, PictureSaving &saving,
                               IProcessEngine &engine, ICorrectionModuleHost &corrections,
                               ApplicationMode mode)
    : QObject(&window),
      m_window(window),
      m_saving(saving),
      m_engine(engine),
      m_corrections(corrections),
      m_mode(mode),
      m_loadingLabel(new LoadingLabel(&pages, [this] { return m_loader.progress(); })),
      m_lastUsedPictureDir(
          CSettings()
              .value(kRecentFolderKey, CStorageLocation::getSamplePicturesLocation())
              .toString()),
      m_postponed(window)
{
    connect(&engine, &IProcessEngine::processingFinished, this,
            &PictureOpening::onProcessingFinished);
    connect(&engine, &IProcessEngine::processingError, this, &PictureOpening::onProcessingError);
    connect(&engine, &IProcessEngine::outOfProcessingMemory, this, &PictureOpening::onOutOfMemory);
    connect(&saving, &PictureSaving::resultsChanged, this, &PictureOpening::pictureChangedChanged);
    connect(&saving, &PictureSaving::resultsChanged, &m_postponed, &PostponedActions::run);
    connect(&m_postponed, &PostponedActions::wasRun, this, &PictureOpening::openLoaded);
    connect(&m_loader, &PictureLoader::readingChanged, this, &PictureOpening::readingChanged);
    // The program would keep the memory of large pictures. Returning it may take a moment, in which
    // nothing can be allocated, so it isn't done while the next picture opens.
    connect(&m_calm, &QTimer::timeout, this,
            [] { backgroundThreads()->start([] { malloc_trim(0); }); });
}

PictureOpening::~PictureOpening()
{
    if (isStandalone()) // else a host has chosen the picture
        CSettings().setValue(kRecentFolderKey, m_lastUsedPictureDir);
}

bool PictureOpening::isPictureChanged() const
{
    return m_shown && m_engine.isPictureChanged() && !(m_loading && m_loading->isLossAgreed);
}

// ---- One thing after the other

void PictureOpening::whenFree(std::function<void()> action)
{
    if (isFree())
        action();
    else
        postpone(std::move(action));
}

void PictureOpening::postpone(std::function<void()> request)
{
    m_postponed.postponeRequest([this, request = std::move(request)] {
        request();
        m_isLossAgreed = false;
    });
}

// ---- Opening

void PictureOpening::resetBeforeOpen()
{
    m_engine.resetBeforeOpen();
    m_shown = false;
    m_wasOutOfMemory = false;
    m_postponed.dropMessage();
    m_calm.start();
    emit aboutToReset();
    m_corrections.resetForNewImage();
    CUndoController::instance().resetUndoStack();
    emit captionChanged();
    emit pictureChangedChanged();
}

bool PictureOpening::isOpening() const
{
    return isLoading() || (m_engine.image() && !m_shown);
}

void PictureOpening::openFile(const QString &path, bool addToRecentFiles)
{
    if (!isFree())
        return postpone([=, this] { saveOldAndOpenNewFile(path, addToRecentFiles); });
    m_lastUsedPictureDir = QFileInfo(path).path();
    m_loading = Loading{path, addToRecentFiles, m_engine.isPictureChanged()};
    load();
    m_loadingLabel->start();
    emit loadingStarted(path);
}

void PictureOpening::load()
{
    m_loader.load(m_loading->path, [this](const LoadedPicture &loaded) {
        m_loading->loaded = loaded;
        m_postponed.run();
    });
}

bool PictureOpening::cancelLoading()
{
    m_loader.cancel();
    m_loadingLabel->stop();
    return std::exchange(m_loading, {}).has_value();
}

void PictureOpening::openLoaded()
{
    // The present picture stays until it is saved, or for good when that fails.
    if (!m_loading || !m_loading->loaded || !isFree() || m_saving.isSavingPicture())
        return;
    if (m_saving.isWriting(m_loading->path)) { // what was read is its old version, if any
        m_loading->wasUnfinished = true;
        return;
    }
    const Busy busy(m_postponed);
    const auto [picture, reason] = *m_loading->loaded;
    const bool isOutdated = picture ? isFileNewer(*picture) : m_loading->wasUnfinished;
    if (isOutdated && !std::exchange(m_loading->isSecondTry, true)) {
        m_loading->loaded.reset();
        return load();
    }
    const QString path = m_loading->path;
    const bool addToRecentFiles = m_loading->addToRecentFiles;
    cancelLoading();
    if (picture) {
        openPicture(picture, addToRecentFiles);
        return;
    }
    refuse(path, reason);
}

void PictureOpening::refuse(const QString &path, const QString &reason)
{
    emit pictureRefused(path);
    CMessageBox::warning(&m_window, reason);
    emit openingFailed(path);
}

bool PictureOpening::openPicture(const CJuvImageWrapperPtr &picture, bool addToRecentFiles)
{
    const Busy busy(m_postponed);
    resetBeforeOpen();
    if (!m_engine.openImage(picture, m_mode)) {
        refuse(picture->filePath(), tr("Sorry, file could not be opened"));
        return false;
    }
    emit captionChanged();
    emit pictureOpened(picture->filePath(), addToRecentFiles);
    return true;
}

void PictureOpening::saveOldAndOpenNewFile(const QString &path, bool addToRecentFiles)
{
    if (!isStandalone())
        return;
    if (!isFree())
        return postpone([=, this] { saveOldAndOpenNewFile(path, addToRecentFiles); });
    QString chosen = path;
    bool isLossAgreed = false;
    {
        const Busy busy(m_postponed);
        if (settleChanges() == Changes::Kept)
            return;
        isLossAgreed = isPictureChanged();
        if (chosen.isEmpty())
            chosen = CNativeDialogs::instance().getOpenFileName(&m_window, tr("Open Image"),
                                                                m_lastUsedPictureDir, openFilter());
    }
    if (chosen.isEmpty())
        return;
    if (isPictureChanged() && !isLossAgreed) // saving has failed while the user chose
        return saveOldAndOpenNewFile(chosen, addToRecentFiles);
    openFile(chosen, addToRecentFiles);
}

void PictureOpening::showRefusal(const QString &path)
{
    CMessageBox::warning(&m_window, PictureLoader::refusalText(path));
}

void PictureOpening::onFileRenamed(const QString &oldPath, const QString &newPath)
{
    if (m_loading && normalizedFilePath(m_loading->path) == normalizedFilePath(oldPath))
        openFile(newPath, m_loading->addToRecentFiles);
}

void PictureOpening::onProcessingFinished()
{
    if (!m_shown && m_engine.isPictureLoaded()) {
        m_shown = true;
        CUndoController::instance().createUndoCommand(); // what the history begins with
        emit pictureShown();
    }
    emit pictureChangedChanged();
}

// ---- Closing

PictureOpening::Changes PictureOpening::settleChanges()
{
    // The changes of an open tool count, too, and would be missing in the file.
    m_corrections.applyCurrentCorrection();
    const bool savesUnasked = !std::exchange(m_asksNextTime, false) && m_savesUnasked;
    if (!isPictureChanged() || std::exchange(m_isLossAgreed, false))
        return Changes::Discarded;
    const QString question = tr("The picture has been modified. Do you want to save changes?");
    switch (savesUnasked ? QMessageBox::Save
                         : CMessageBox::saveDiscardCancelMessage(&m_window, question)) {
    case QMessageBox::Save:
        // A host finds the picture only where it is.
        return (isStandalone() ? m_saving.saveAs() : m_saving.save(!savesUnasked)) ? Changes::Saved
                                                                                   : Changes::Kept;
    case QMessageBox::Cancel:
        return Changes::Kept;
    default:
        return Changes::Discarded;
    }
}

bool PictureOpening::closeOpenedFile()
{
    if (!isStandalone())
        return false;
    if (!isFree()) {
        postpone([this] { closeOpenedFile(); });
        return false;
    }
    const Busy busy(m_postponed);
    if (settleChanges() == Changes::Kept || !m_saving.waitForPicture())
        return false;
    const QString path = m_engine.currentFilePath();
    cancelLoading();
    resetBeforeOpen();
    emit pictureClosed(path);
    return true;
}

bool PictureOpening::prepareToQuit()
{
    if (!isFree()) {
        postpone([this] { m_window.close(); });
        return false;
    }
    const Busy busy(m_postponed);
    if (m_saving.hasUnsavedFiles() && !m_saving.askToQuitWithoutSaving())
        return false;
    const Changes changes = settleChanges();
    if (changes == Changes::Kept || (changes == Changes::Saved && !m_saving.finishBeforeQuitting()))
        return false;
    if (m_postponed.hasRequest()) { // another request came meanwhile
        m_isLossAgreed = changes == Changes::Discarded;
        return false;
    }
    // Waiting files are only dropped once nothing can keep the window open any more.
    if (m_saving.hasUnsavedFiles())
        m_saving.cancel();
    m_postponed.dropMessage(); // it would keep the program running without a window
    return true;
}

// ---- Errors of the engine

void PictureOpening::onProcessingError(int errorCode)
{
    const bool isGoing = m_postponed.hasRequest() || (isLoading() && !m_shown); // the picture
    if (m_showingError || isGoing)
        return;
    if (!isFree())
        return m_postponed.postponeMessage([=, this] { onProcessingError(errorCode); });
    m_showingError = true;
    if (m_shown) {
        showProcessingError(errorCode);
        CUndoController::instance().takeBackLastChange();
    } else {
        CMessageBox::critical(&m_window, tr("Sorry, file could not be opened"));
        giveUpPicture();
    }
    m_showingError = false;
}

void PictureOpening::onOutOfMemory()
{
    if (m_wasOutOfMemory)
        return;
    if (!isFree())
        return m_postponed.postponeMessage([this] { onOutOfMemory(); });
    m_wasOutOfMemory = true;
    CMessageBox::critical(&m_window, CJuvImageWrapper::outOfMemoryText());
    if (!m_shown)
        giveUpPicture();
}

void PictureOpening::giveUpPicture()
{
    if (isStandalone())
        closeOpenedFile();
    else
        m_window.close();
}

void PictureOpening::showProcessingError(int errorCode)
{
    const CUndoCommand *step = CUndoController::instance().lastStep();
    QString text = tr("Image can not be processed with current parameters");
    if (errorCode == Processing::PerspectiveError)
        text = tr("Perspective correction cannot be applied from current anchor points location");
    else if (step && startsAutomaticDistortion(*step, m_engine.identifier()))
        text = tr("%1 cannot find the EXIF data it needs in this file. It is probably not the "
                  "original image file.")
                   .arg("Juv Orthane");
    else
        writeLog('E', "CMainWindow::onImageProcessingError",
                 QStringLiteral("Unhandled processing error, code = %1").arg(errorCode));
    CMessageBox::critical(&m_window, text);
}

#include "picturesaving.h"

#include "backgroundsaver/backgroundsaver.h"
#include "backgroundsaver/errordialog.h"
#include "bridge/imageformats.h"
#include "bridge/juvimagewrapper.h"
#include "exchange/pshelper.h"
#include "filesavedialog.h"
#include "framework/filecontent.h"
#include "framework/safetycopy.h"
#include "kit/messagebox.h"
#include "kit/nativedialogs.h"
#include "openedfile.h"
#include "platform/silentshares.h"
#include "processing/filewriting.h"
#include "processing/iprocessengine.h"
#include "processing/writtenfiles.h"
#include "saver/imageprocessing.h"
#include "utils/filehelpers.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>
#include <QTimer>

#include <algorithm>
#include <deque>

using namespace ApplicationCommand;
using namespace JUV_NAMESPACE;

namespace {

const QString kLastSaveDirKey = QStringLiteral("JuvLastSaveDir");

CBackgroundSaver &saver()
{
    return CBackgroundSaver::instance();
}

void logResults(const CBackgroundSaver &saver, const QObject *owner)
{
    QObject::connect(&saver, &CBackgroundSaver::imageSaveComplete, owner,
                     [](const QFileInfo &input, const QFileInfo &output) {
                         writeLog('D', "CMainWindow::onImageSaveComplete",
                                  QString("BackgroundSaver imageSaveComplete: %1 %2")
                                      .arg(input.absoluteFilePath(), output.absoluteFilePath()));
                     });
    QObject::connect(&saver, &CBackgroundSaver::imageSaveError, owner,
                     [](const QFileInfo &file, ApplicationCommand::SaveErrorCode error) {
                         writeLog('D', "CMainWindow::onImageSaveError",
                                  QString("BackgroundSaver imageSaveError: %1 %2")
                                      .arg(file.absoluteFilePath(), QString::number(error)));
                     });
}

/// How the engine's writing of a file ends, which may be long after `Unanswered`.
class Outcome
{
public:
    Outcome(const IProcessEngine &engine, const QString &path) : m_path(path)
    {
        QObject::connect(&engine, &IProcessEngine::fileWritten, &m_context,
                         [this](const QString &file) {
                             if (file == m_path)
                                 m_isWritten = true;
                         });
        QObject::connect(&engine, &IProcessEngine::fileNotSaved, &m_context,
                         [this](const QString &file, Juv::ImageStatusCode reason) {
                             if (file == m_path && reason != Juv::ImageStatusCode::Unanswered)
                                 m_isWritten = false;
                         });
    }

    const QString &path() const { return m_path; }
    bool isKnown() const { return m_isWritten.has_value(); }
    bool isWritten() const { return m_isWritten.value_or(false); }

private:
    const QString m_path;
    std::optional<bool> m_isWritten;
    const QObject m_context;
};

/// The opened file before it is overwritten.
struct Overwritten
{
    Juv::FileStamp file;
    QString loss; // what the user should know; mostly nothing
};

/// May read the whole file.
Overwritten readOverwritten(const QString &path, const Juv::FileStamp &known, bool hasFilm)
{
    Processing::awaitWriting(path); // which may go on after `Unanswered`
    const std::string file = path.toStdString();
    const Juv::FileStamp present = Juv::StampOf(file);
    if (present.size < 0)
        return {};
    const QString name = QFileInfo(path).fileName();
    QStringList losses;
    if (present != Processing::replaceableFile(path, path, known))
        losses << PictureSaving::tr("Another program has changed “%1” since you opened it. Those "
                                    "changes would be lost.")
                      .arg(name);
    if (hasFilm || Juv::HasOtherTiffPictures(file))
        losses << PictureSaving::tr("“%1” holds more than the picture that you see: other pages, "
                                    "layers or a film. They would be lost.")
                      .arg(name);
    if (Juv::HasPrintingColors(file))
        losses << PictureSaving::tr("“%1” has printing colors (CMYK). They would become screen "
                                    "colors (RGB).")
                      .arg(name);
    if (Juv::HasTransparency(file))
        losses
            << PictureSaving::tr("“%1” has transparent parts. They would become opaque.").arg(name);
    return {present, losses.join('\n')};
}

QString folderToSaveIn(const QString &openedFile)
{
    const QStringList candidates{
        CSettings().value(kLastSaveDirKey).toString(), QFileInfo(openedFile).path(),
        QStandardPaths::writableLocation(QStandardPaths::PicturesLocation)};
    for (const QString &folder : candidates) {
        if (isFolder(folder) && QFileInfo(folder).isWritable())
            return folder;
    }
    return QDir::homePath();
}

} // namespace

PictureSaving::PictureSaving(QWidget &window, IProcessEngine &engine, const OpenedFile &file,
                             ApplicationMode mode, PhotoshopDataStructure *host)
    : QObject(&window),
      m_window(window),
      m_engine(engine),
      m_file(file),
      m_shares(window),
      m_isStandalone(mode == ApplicationMode::Standalone),
      m_host(host)
{
    connect(&m_engine, &IProcessEngine::fileWritten, this,
            [this](const QString &path) { m_beingSaved.removeOne(path); });
    connect(&m_engine, &IProcessEngine::fileNotSaved, this,
            [this](const QString &path, Juv::ImageStatusCode reason) {
                m_beingSaved.removeOne(path);
                m_failure = {path, reason};
            });
    connect(&m_engine, &IProcessEngine::fileSaveCompleted, this,
            &PictureSaving::onFileSaveCompleted);
    if (!m_isStandalone)
        return;
    connect(&saver(), &CBackgroundSaver::imageSaveCompleated, this, &PictureSaving::onSaved);
    logResults(saver(), this);
}

PictureSaving::~PictureSaving()
{
    saver().closeDaemon();
}

void PictureSaving::onFileSaveCompleted(bool success)
{
    onSaved(success);
    if (!success) {
        emit pictureNotSaved();
        onNotSaved(std::exchange(m_failure, {}));
    }
    offerUnfinishedSaves();
}

bool PictureSaving::waitForPicture()
{
    std::deque<Outcome> outcomes;
    for (const QString &path : std::as_const(m_beingSaved))
        outcomes.emplace_back(m_engine, path);
    return std::ranges::all_of(outcomes, [this](const Outcome &outcome) {
        return m_shares.waitFor(outcome.path(), [&] { return outcome.isKnown(); }) &&
               outcome.isWritten();
    });
}

void PictureSaving::onSaved(bool success)
{
    m_lastSaveSucceeded = success;
    m_imageSaved = m_imageSaved || success;
    emit resultsChanged();
}

void PictureSaving::onNotSaved(const Failure &failure)
{
    if (failure.reason == Juv::ImageStatusCode::ChangedByOthers)
        saveAfterOthers(failure.path);
    else if (failure.reason == Juv::ImageStatusCode::Unanswered)
        warnOfSilence(failure.path);
    else
        showFailureAfterWaiting(failure.reason);
}

void PictureSaving::saveAfterOthers(const QString &path)
{
    if (m_file.isAt(path))
        save(); // which asks first
    else if (CNativeDialogs::mayReplace(&m_window, path))
        saveToFile(path);
    else
        saveAs();
}

void PictureSaving::showFailureAfterWaiting(Juv::ImageStatusCode reason) const
{
    if (!m_shares.isReporting())
        showFailure(reason);
    else
        QTimer::singleShot(100, this, [=, this] { showFailureAfterWaiting(reason); });
}

void PictureSaving::showFailure(Juv::ImageStatusCode reason) const
{
    const SaveErrorCode error = BackgroundProcessing::errorOf(reason);
    const bool isKnown = error == NoSpaceLeft || error == NotEnoughMemory;
    CMessageBox::critical(&m_window, isKnown ? CErrorDialog::textFor(error)
                                             : tr("The picture could not be saved."));
}

void PictureSaving::warnOfSilence(const QString &path)
{
    const Outcome outcome(m_engine, path);
    m_shares.warn(path, [&] { return outcome.isKnown(); });
}

bool PictureSaving::isActive() const
{
    return isSavingPicture() || saver().pendingFilesCount() > 0;
}

bool PictureSaving::isWriting(const QString &path) const
{
    const auto isSame = [&](const QString &file) {
        return normalizedFilePath(file) == normalizedFilePath(path);
    };
    return saver().isWriting(path) || std::ranges::any_of(m_beingSaved, isSame);
}

// Without the opened picture while that is changed: the user is asked about it anyway.
qsizetype PictureSaving::failedFilesCount() const
{
    const QString opened = m_engine.isPictureChanged() ? m_file.path() : QString();
    return std::ranges::count_if(saver().failedFiles(), [&opened](const PendingFile &file) {
        return opened.isEmpty() || file.input() != opened;
    });
}

bool PictureSaving::hasUnsavedFiles() const
{
    return isActive() || failedFilesCount() > 0;
}

void PictureSaving::cancel()
{
    saver().cancelPendingTasks();
    disconnect(&m_engine, nullptr, this, nullptr); // the window closes: no more messages
    m_engine.cancelSaves();
}

bool PictureSaving::askToQuitWithoutSaving()
{
    return askToQuit({}, saver().pendingFilesCount() + failedFilesCount(),
                     [this] { return !hasUnsavedFiles(); });
}

bool PictureSaving::askToQuit(const QStringList &names, qsizetype count,
                              const ICustomWaitPredicate &isSaved)
{
    const auto reporting = m_shares.reporting(m_beingSaved.value(0));
    QStringList text{count < 2 ? tr("Your image is not saved yet.")
                               : tr("Some of your images are not saved yet.")};
    text << names << tr("Do you want to quit anyway?");
    return CMessageBox::backgroundProcessingCancelMessage(&m_window, text.join('\n'), isSaved) ==
           QMessageBox::Discard;
}

bool PictureSaving::finishBeforeQuitting()
{
    QStringList unsaved;
    for (const PendingFile &file : saver().pendingFiles())
        unsaved.append(QFileInfo(file.output()).fileName());
    QObject results;
    connect(
        &saver(), &CBackgroundSaver::imageSaveComplete, &results,
        [&](const QFileInfo &, const QFileInfo &output) { unsaved.removeOne(output.fileName()); });
    const QDeadlineTimer patience(ShareWaiting::kPatience);
    const auto isStuck = [this] {
        return std::ranges::all_of(m_beingSaved, isSilent) && saver().isStuck();
    };
    saver().waitToClose([&] { return !isActive() || (patience.hasExpired() && isStuck()); });

    QStringList names = unsaved;
    for (const QString &path : std::as_const(m_beingSaved))
        names.append(QFileInfo(path).fileName());
    if (names.isEmpty()) // older copies may have failed
        return !m_engine.isPictureChanged() && (!hasUnsavedFiles() || askToQuitWithoutSaving());
    constexpr int kMostNames = 10;
    const auto isSaved = [&] { return unsaved.isEmpty() && !isActive() && m_lastSaveSucceeded; };
    return askToQuit(names.mid(0, kMostNames), names.size(), isSaved);
}

void PictureSaving::offerUnfinishedSaves()
{
    const QString folder = CStorageLocation::unfinishedSavesPath();
    const auto mayCheck = [this](const std::string &target) {
        const QString path = QString::fromStdString(target);
        return mayTouch(path) && !isWriting(path); // that makes it whole
    };
    for (const auto &save : Juv::CleanSafetyFolder(folder.toStdString(), mayCheck)) {
        const QString text = tr("Writing “%1” was interrupted, and the file may be damaged now. A "
                                "copy of the whole picture is here:")
                                 .arg(QString::fromStdString(save.target));
        const int answer = CMessageBox::putBackMessage(
            &m_window, text + '\n' + QString::fromStdString(save.safetyCopy));
        if (answer == QMessageBox::Yes)
            putBack(save);
        else if (answer == QMessageBox::Discard)
            Juv::DropSave(save);
    }
}

void PictureSaving::putBack(const Juv::UnfinishedSave &save)
{
    const auto status = m_shares.readFrom(QString::fromStdString(save.target),
                                          [save] { return Processing::finishSave(save); });
    if (status && !status->IsOk())
        showFailure(status->code);
}

// ---- Saving

bool PictureSaving::save(bool mayAsk)
{
    if (m_host)
        return saveToHost();
    return saveToFile(m_file.path(), mayAsk);
}

bool PictureSaving::saveAs()
{
    if (!m_engine.isPictureLoaded())
        return false;
    const QFileInfo opened(m_file.path());
    const Juv::FileFormat format = m_engine.inputFormat() == Juv::FileFormat::kTiff
                                       ? Juv::FileFormat::kTiff
                                       : Juv::FileFormat::kJpeg;
    const QString ownSuffix = CeUtils::extensionsForFormat(format).value(0);
    const QString name = opened.completeBaseName().isEmpty()
                             ? QStringLiteral("Untitled")
                             : opened.completeBaseName() + "_JuvOT" + ownSuffix;
    QString filter = FileDialogUtils::filterForSuffix(ownSuffix);
    const QString path = CNativeDialogs::instance().getSaveFileName(
        &m_window, tr("Save File As"), folderToSaveIn(opened.filePath()) + '/' + name,
        FileDialogUtils::saveFilesFilter(), &filter);
    if (path.isEmpty() || !saveToFile(path))
        return false;
    CSettings().setValue(kLastSaveDirKey, QFileInfo(path).absolutePath());
    return true;
}

bool PictureSaving::saveToHost()
{
    if (!m_host->isServerProcessRunning()) {
        const QString question =
            tr("Photoshop has been crashed. Would you like to save image to the file?");
        if (CMessageBox::yesNoMessage(&m_window, question) == QMessageBox::Yes)
            return saveAs();
        m_engine.setCurrentDictionaryAsSaveDictionary(); // the user discards the changes
        emit resultsChanged();
        return true;
    }
    m_imageSaved = PSHelper::save(m_engine.processOpenedImageForPS().get(), *m_host);
    if (m_imageSaved)
        m_engine.setCurrentDictionaryAsSaveDictionary();
    else
        showFailure(std::exchange(m_failure, {}).reason);
    emit resultsChanged();
    return m_imageSaved;
}

bool PictureSaving::saveToFile(const QString &path, bool mayAsk)
{
    if (path.isEmpty())
        return false;
    if (mayAsk)
        offerUnfinishedSaves();
    const QSize size = m_engine.getSizeOfProcessedResultImage();
    if (size.isEmpty())
        return false; // the message that these corrections are impossible is still to come
    if (!Juv::CanHold(CeUtils::editableFormatOfSuffix(QFileInfo(path).suffix()),
                      {size.width(), size.height()})) {
        CMessageBox::warning(&m_window,
                             tr("The picture is too large for a JPEG file, which can't have more "
                                "than 65,500 pixels on a side. Please save it as TIFF."));
        return false;
    }
    return m_file.isAt(path) ? replaceOpenedFile(mayAsk) : saveCopy(path);
}

bool PictureSaving::replaceOpenedFile(bool mayAsk)
{
    if (!waitForPicture()) // or the earlier save would look like a change by others
        return false;
    const CJuvImageWrapperPtr picture = m_engine.image();
    const bool wasSaved = m_file.stamp() != picture->fileStamp(); // without the film
    const auto read = [path = m_file.path(), known = m_file.stamp(),
                       hasFilm = !wasSaved && picture->image()->HasFilm()] {
        return readOverwritten(path, known, hasFilm);
    };
    const auto found = m_shares.readFrom(m_file.path(), read);
    if (!found)
        return false;
    if (mayAsk && !found->loss.isEmpty()) {
        const int answer = CMessageBox::overwriteMessage(&m_window, found->loss, m_isStandalone);
        if (answer != QMessageBox::Yes)
            return answer == QMessageBox::Save && saveAs();
    }
    const auto options = askForOptions(m_file.path());
    const auto replaced = mayAsk ? std::optional(found->file) : std::nullopt;
    return options && startSaving(m_file.path(), *options, replaced); // where the file is by now
}

bool PictureSaving::saveCopy(const QString &path)
{
    const auto read = [path] { return Juv::StampOf(path.toStdString()); };
    const auto chosen = m_shares.readFrom(path, read);
    const auto options = chosen ? askForOptions(path) : std::nullopt;
    auto present = options ? m_shares.readFrom(path, read) : std::nullopt;
    if (!present)
        return false;
    // The file chooser can't ask about a copy that is still being written.
    if (present->size >= 0 ? *present != *chosen : isWriting(path)) {
        if (!CNativeDialogs::mayReplace(&m_window, path))
            return saveAs();
        present->size = std::max<std::int64_t>(present->size, 0); // such a copy counts as a file
        // It may be complete by now. The user hasn't agreed to lose what others have written since.
        const auto readOurs = [path, picture = m_file.path(), agreed = *present] {
            const Juv::FileStamp file = Processing::replaceableFile(picture, path, agreed);
            return file.size < 0 ? agreed : file;
        };
        present = m_shares.readFrom(path, readOurs);
        if (!present)
            return false;
    }
    return startSaving(path, *options, present);
}

bool PictureSaving::startSaving(const QString &path, const FormatOptions &options,
                                const std::optional<Juv::FileStamp> &replaced)
{
    const Outcome outcome(m_engine, path);
    m_beingSaved.append(path);
    // What the engine leaves to the saver is reported as completed at once.
    const auto handedOver = connect(&m_engine, &IProcessEngine::fileSaveCompleted, this,
                                    [&] { m_beingSaved.removeOne(path); });
    m_engine.saveOpenedFile(path, options.jpegQuality, options.tiffCompress, options.tiffTo8Bits,
                            m_isStandalone ? &saver() : nullptr, replaced);
    disconnect(handedOver);
    emit resultsChanged();
    return m_isStandalone ||
           (m_shares.waitFor(path, [&] { return outcome.isKnown(); }) && outcome.isWritten());
}

std::optional<PictureSaving::FormatOptions> PictureSaving::askForOptions(const QString &path) const
{
    FormatOptions options;
    if (!m_isStandalone)
        return options;
    QWidget *window = &m_window;
    switch (CeUtils::editableFormatOfSuffix(QFileInfo(path).suffix())) {
    case Juv::FileFormat::kJpeg:
        if (askJpegSaveOptions(window, &options.jpegQuality))
            return options;
        return {};
    case Juv::FileFormat::kTiff:
        if (askTiffSaveOptions(window, OTCEUtils::is16BitTiffSaveOptionSupported(m_engine.image()),
                               &options.tiffCompress, &options.tiffTo8Bits))
            return options;
        return {};
    default:
        return {};
    }
}

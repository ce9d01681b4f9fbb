#include "processengine.h"

#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "calibration/afmodulesmanager.h"
#include "framework/replacementfile.h"
#include "ibackgroundsaver.h"
#include "openedpicture.h"
#include "platform/silentshares.h"
#include "renderparameters.h"
#include "utils/filehelpers.h"
#include "utils/log.h"
#include "utils/waiting.h"

#include <QPointer>

using namespace JUV_NAMESPACE;
using namespace Processing;

namespace {

/// Whether a file may be written while the saver works.
bool isFree(const QString &path, const IBackgroundSaver &saver)
{
    return !saver.isWriting(path) &&
           (!saver.isReading(path) || Juv::CanReplaceFile(path.toStdString()));
}

} // namespace

CProcessEngine::CProcessEngine(std::chrono::milliseconds patience)
    : m_saveOrders(m_mailbox, patience)
{
    connect(&m_reprocessTimer, &QTimer::timeout, this, [this] { processLoResResultImage(true); });
}

CProcessEngine::~CProcessEngine() = default;

// ---- Opening

void CProcessEngine::resetBeforeOpen()
{
    m_saveOrders.wait(); // meanwhile another picture may be opened, which is closed, too
    m_reprocessTimer.stop();
    if (m_picture) {
        m_picture->image->disconnect(this);
        deleteJob();
        m_picture.reset();
    }
    CAFModulesManager::instance().reset();
    m_corrections = {};
    onCorrectionsChanged();
}

bool CProcessEngine::openImage(const CJuvImageWrapperPtr &image, ApplicationMode mode)
{
    if (m_picture) {
        writeLog('E', "CProcessEngine::openImage",
                 "you forget about call of CProcessEngine::resetBeforeOpen");
        resetBeforeOpen();
    }
    const bool opened = image && runGuarded("CProcessEngine::openImage",
                                            [&] { createProcessingForImage(image, mode); });
    if (opened) {
        processLoResResultImage(false);
        processLoResInitialImage();
    }
    emit fileOpenCompleted(opened);
    return opened;
}

void CProcessEngine::createProcessingForImage(const CJuvImageWrapperPtr &image,
                                              ApplicationMode mode)
{
    if (mode == ApplicationMode::Lightroom)
        attachOriginalMetadata(*image);
    m_picture = std::make_unique<OpenedPicture>(image, mode);
    m_picture->previews = std::make_shared<Previews>(*this, m_mailbox, m_picture->agent, m_state);
    connect(image.get(), &CJuvImageWrapper::beginChangeMetadata, this,
            &CProcessEngine::onBeginChangeMetadata);
    connect(image.get(), &CJuvImageWrapper::endChangeMetadata, this,
            &CProcessEngine::onEndChangeMetadata);
    CAFModulesManager::instance().setCurrentImage(image);

    const PictureFacts facts = m_picture->facts();
    m_corrections.picture = facts;
    m_corrections.orientation = facts.cameraOrientation;
    onCorrectionsChanged();
    writeLog('D', "CProcessEngine::createProcessingForImage",
             QString("Image opened. Resolution: %1, %2, camera orientation: %3")
                 .arg(facts.size.width())
                 .arg(facts.size.height())
                 .arg(facts.cameraOrientation.value()));
}

void CProcessEngine::onBeginChangeMetadata()
{
    if (const auto previews = this->previews())
        previews->stop();
    m_picture->targets.clear();
}

void CProcessEngine::onEndChangeMetadata()
{
    m_corrections.picture = m_picture->facts();
    onCorrectionsChanged();
    forceProcessImage();
}

void CProcessEngine::deleteJob()
{
    if (const auto previews = this->previews()) {
        m_picture->previews.reset();
        previews->close();
    }
}

std::shared_ptr<Previews> CProcessEngine::previews() const
{
    return m_picture ? m_picture->previews : nullptr;
}

// ---- The opened picture

CJuvImageWrapperPtr CProcessEngine::image() const
{
    return m_picture ? m_picture->image : nullptr;
}

bool CProcessEngine::isPictureLoaded() const
{
    const auto previews = this->previews();
    return previews && previews->hasArrived();
}

QString CProcessEngine::currentFilePath() const
{
    return m_picture ? m_picture->image->filePath() : QString();
}

void CProcessEngine::setCurrentFilePath(const QString &path)
{
    if (m_picture)
        m_picture->image->setFilePath(path);
}

QString CProcessEngine::metadataSourcePath() const
{
    return m_picture ? m_picture->image->metadataFilePath() : QString();
}

QString CProcessEngine::getInitialImageMetadataTagValue(Juv::Metadata::TagId tag) const
{
    if (!CHECK("CProcessEngine::getInitialImageMetadataTagValue", m_picture, "Image is not loaded"))
        return {};
    return OTCEUtils::getMetadataTagValue(m_picture->image->effectiveMetadata(), tag);
}

// ---- Corrections

PictureState CProcessEngine::presentState() const
{
    PictureState state = m_state.copy();
    state.parameters = m_corrections.parameters;
    state.orientation = m_corrections.orientation;
    state.category = m_corrections.picture.category;
    state.flags = m_corrections.picture.flags;
    return state;
}

void CProcessEngine::onCorrectionsChanged()
{
    const PictureState old = m_state.copy();
    const PictureState state = presentState();
    if (looksSame(old, state))
        m_state.set(state);
    else
        outdatePreviews(state);
    if (const auto previews = this->previews(); previews && old.orientation != state.orientation)
        previews->forgetSize(View::Before);
}

void CProcessEngine::outdatePreviews(PictureState state)
{
    ++state.revision;
    m_state.set(std::move(state));
    if (const auto previews = this->previews()) {
        previews->forgetSize(View::After);
        previews->cancelSharpened();
    }
}

void CProcessEngine::setImageOrientation(ImageOrientation orientation, bool splitView)
{
    const auto previews = this->previews();
    if (!previews)
        return;
    m_reprocessTimer.stop();
    previews->cancelAll();
    m_corrections.turn(orientation);
    onCorrectionsChanged();
    previews->requestRotated(splitView);
}

void CProcessEngine::setCalibrationModule(const Juv::CalibrationModulePtr &module)
{
    if (!m_picture || m_picture->agent->GetProfile() == module)
        return;
    if (const auto previews = this->previews())
        previews->stop();
    m_picture->targets.clear();

    const auto exif = m_picture->image->effectiveMetadata()->GetExifRepresentation();
    const bool accepted = module && exif ? m_picture->agent->SetProfileWithImageInfo(module, *exif)
                                         : m_picture->agent->SetProfile(module);
    CHECK("CProcessEngine::setCalibrationModule", accepted);
    m_corrections.calibration = module ? module->Path() : std::string();
    outdatePreviews(m_state.copy());
    forceProcessImage();
}

void CProcessEngine::renderSoon()
{
    if (previews())
        m_reprocessTimer.start();
}

void CProcessEngine::renderWaiting()
{
    if (m_reprocessTimer.isActive())
        processLoResResultImage(true);
}

// ---- Previews

void CProcessEngine::setDisplayScale(double scale)
{
    PictureState state = m_state.copy();
    state.displayScale = scale;
    m_state.set(std::move(state));
}

void CProcessEngine::processLoResInitialImage()
{
    if (const auto previews = this->previews()) {
        previews->cancel(View::Before);
        previews->requestLowResolution(View::Before);
    }
}

void CProcessEngine::processLoResResultImage(bool fast)
{
    m_reprocessTimer.stop();
    const auto previews = this->previews();
    if (!previews)
        return;
    if (!fast)
        previews->cancel(View::After);
    previews->requestLowResolution(View::After);
}

void CProcessEngine::processHiResImage(bool isInitial, const QString &, const QRect &rect)
{
    const auto previews = this->previews();
    if (!CHECK("CProcessEngine::processHiResImage", !rect.isEmpty()) || !previews)
        return;
    if (!isInitial && m_reprocessTimer.isActive())
        return; // other corrections will be shown in a moment

    const View view = isInitial ? View::Before : View::After;
    if (previews->isRegionNeeded(view))
        previews->requestRegion(view, rect);
    else if (isInitial)
        emit hiResInitialImageProcessed({}, {}, true);
    else
        emit hiResResultImageProcessed({}, {}, true);
}

void CProcessEngine::processLoupeRect(const QRectF &rect, bool forceInBackground,
                                      bool *startedInBackground)
{
    const auto previews = this->previews();
    const QSize size = originalImageSize();
    const bool coversAll = rect.width() >= size.width() && rect.height() >= size.height();
    const bool inBackground = previews && (forceInBackground || previews->isActive());
    if (startedInBackground)
        *startedInBackground = inBackground && !coversAll;
    if (!previews || coversAll)
        return;
    if (inBackground)
        previews->requestLoupe(rect);
    else
        previews->renderLoupeNow(rect);
}

bool CProcessEngine::isProcessingActive() const
{
    const auto previews = this->previews();
    // The mailbox last: tasks post their results there before they end.
    return m_saveOrders.isActive() || (previews && previews->isActive()) || !m_mailbox.isEmpty();
}

bool CProcessEngine::hasTasksForProcessing() const
{
    const auto previews = this->previews();
    return previews && previews->hasPendingTasks();
}

// ---- Saving

void CProcessEngine::saveOpenedFile(const QString &path, int jpegQuality, bool tiffCompress,
                                    bool tiffTo8Bits, IBackgroundSaver *externalSaver,
                                    const std::optional<Juv::FileStamp> &replaced)
{
    if (!m_picture)
        return;
    writeLog(
        'D', "CProcessEngine::saveOpenedFile",
        QString("Save using parameters \njpgCompression: %1, tiffCompress: %2, tiffConvert: %3")
            .arg(jpegQuality)
            .arg(tiffCompress)
            .arg(tiffTo8Bits));
    const FileOptions options{path, jpegQuality, tiffCompress, tiffTo8Bits, replaced};
    if (externalSaver)
        connect(externalSaver, &IBackgroundSaver::processed, this,
                &CProcessEngine::onProcessedExternally, Qt::UniqueConnection);
    const bool external = externalSaver && saveExternally(options, *externalSaver);
    writeLog('D', "CProcessEngine::saveOpenedFile",
             external ? "Saving uses external saver" : "Saving doesn't use external saver");
    if (external)
        emit fileSaveCompleted(true);
    else
        save(
            options, [](bool) {},
            [path, saver = QPointer(externalSaver)] { return !saver || isFree(path, *saver); });
}

bool CProcessEngine::saveOpenedFileSync(const QString &path, int jpegQuality, bool tiffCompress,
                                        bool tiffTo8Bits)
{
    if (!m_picture)
        return false;
    const auto success = std::make_shared<std::optional<bool>>(); // a second result may come later
    save({path, jpegQuality, tiffCompress, tiffTo8Bits}, [=](bool saved) { *success = saved; });
    waitNonBlocking([&] { return success->has_value(); }, false);
    return **success;
}

PixelDataPtr CProcessEngine::processOpenedImageForPS()
{
    if (!m_picture)
        return {};
    std::optional<RenderedPicture> rendered;
    m_saveOrders.renderPixels(saveOrder(),
                              [&](const RenderedPicture &picture) { rendered = picture; });
    waitNonBlocking([&] { return rendered.has_value(); }, true);
    if (rendered->error == OutOfMemory)
        emit fileNotSaved({}, Juv::ImageStatusCode::TooLarge);
    return rendered->pixels;
}

SaveOrder CProcessEngine::saveOrder() const
{
    PictureState state = m_state.copy();
    if (CeUtils::isRaw(state.category))
        state.flags |= ProcessingFlag::RawCategory;
    Juv::Dictionary parameters = afterParameters(state, m_picture->targets);
    parameters.SetValueForKey(CeKeys::OutputICCProfile, CeKeys::Original);
    // With an agent of its own, the file gets the calibration that was shown when it was requested.
    return {m_picture->image, m_picture->agent->Clone(), parameters};
}

void CProcessEngine::save(const FileOptions &options, std::function<void(bool)> done,
                          std::function<bool()> mayBegin)
{
    const auto saved = m_corrections.current();
    m_corrections.beingSaved = saved;
    m_saveOrders.saveToFile(
        saveOrder(), options,
        [this, path = options.path, done = std::move(done), saved,
         picture = image()](const SaveResult &result, bool isLate) {
            if (isLate && picture != image())
                return; // the user has opened another picture
            const bool success = result.status.IsOk();
            if (!m_saveOrders.isActive())
                m_corrections.beingSaved.reset();
            if (success) {
                m_corrections.saved = saved;
                if (m_picture)
                    m_picture->handedOver.reset();
                emit fileWritten(path, result.file);
            } else {
                emit fileNotSaved(path, result.status.code);
            }
            done(success);
            emit fileSaveCompleted(success);
        },
        std::move(mayBegin));
}

// The saver reads the picture's file again, so that must still be the one that we have read.
bool CProcessEngine::saveExternally(const FileOptions &options, IBackgroundSaver &saver)
{
    const QString input = currentFilePath();
    if (!mayTouch(input))
        return false;
    const Juv::FileStamp file = Juv::StampOf(input.toStdString());
    if (file.size < 0 || file != m_picture->image->fileStamp() || m_saveOrders.isActive() ||
        normalizedFilePath(input) == normalizedFilePath(options.path))
        return false;

    const Juv::Dictionary parameters = saveOrder().parameters;
    const bool isAccepted =
        saver.process({.inputFileName = input,
                       .outputFileName = options.path,
                       .replaced = options.replaced,
                       .inputStamp = file,
                       .dictionary = parameters,
                       .jpegQuality = options.jpegQuality,
                       .tiff8Bit = options.tiffTo8Bits,
                       .tiffCompression = options.tiffCompress,
                       .cafFileName = CAFModulesManager::instance().currentModulePath(),
                       .originalExifFileName = metadataSourcePath()});
    if (isAccepted && isPictureChanged())
        m_picture->handedOver = {parameters, m_corrections.current()};
    if (isAccepted)
        setCurrentDictionaryAsSaveDictionary();
    return isAccepted;
}

// Only the newest corrections count: others may fail, or be saved, without changing anything.
void CProcessEngine::onProcessedExternally(const ApplicationCommand::CFileProcessCommand &command,
                                           bool success)
{
    m_saveOrders.startWaitingOrders();
    if (!m_picture || !m_picture->handedOver ||
        command.inputStamp != m_picture->image->fileStamp() ||
        command.dictionary != m_picture->handedOver->parameters)
        return;
    if (!success)
        m_corrections.saved.reset();
    else
        m_corrections.saved = std::exchange(m_picture->handedOver, {})->corrections;
}

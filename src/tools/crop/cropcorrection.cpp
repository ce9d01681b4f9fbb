#include "cropcorrection.h"

#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "controls/armodel.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "cropgraphicsrect.h"
#include "cropoverlayrect.h"
#include "croprotatetool.h"
#include "cropsettings.h"
#include "cropsizelabel.h"
#include "croptoolpane.h"
#include "editor/sceneinterface.h"
#include "editor/undocontroller.h"
#include "processing/iprocessengine.h"
#include "utils/log.h"
#include "utils/serialization.h"
#include "utils/settings.h"

#include <QGraphicsItemGroup>

#include <cmath>

using JUV_NAMESPACE::CSettings;

namespace {

constexpr int kModuleType = 6;
constexpr QRectF kWhole(0, 0, 1, 1);

const QString kIsOn = "CropCorrection/cropIsEnable";
const QString kIsConstrained = "CropCorrection/cropIsConstrainToImage";

// Names of values in the saved state
const QString kIsTurned = "isHorizonOn";
const QString kIsTurnedAutomatically = "isHorizonAutomatic";

bool isTurned(const IProcessEngine &engine)
{
    return engine.getCEParameter(CeKeys::KeystoningHorizonActive).AsBool();
}

bool isTurnedAutomatically(const IProcessEngine &engine)
{
    return engine.getCEParameter(CeKeys::KeystoningHorizonAuto).AsBool();
}

} // namespace

CCropCorrection::CCropCorrection() : CBaseCorrectionModule(kModuleType) {}

CCropCorrection::~CCropCorrection() = default;

QString CCropCorrection::identifier() const
{
    return CorrectionIds::Crop;
}

Crop::Picture CCropCorrection::picture() const
{
    return Crop::Picture(*host()->processEngine());
}

// ---- Items on the picture

void CCropCorrection::doInitialize()
{
    IProcessEngine *engine = host()->processEngine();
    if (!CHECK("CCropCorrection::doInitialize", engine, "ProcessEngine is nullptr"))
        return;
    connect(engine, &IProcessEngine::transformOutParamsChanged, this,
            &CCropCorrection::onPictureChanged);
    // At once, as the user's first step would else be lost from the history.
    connect(engine, &IProcessEngine::loResResultImageProcessed, this, [this] {
        if (m_newImagePending)
            startNewImage();
    });
    connect(host(), &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this,
            &CCropCorrection::updateParametersInCE);
    if (QGraphicsItemGroup *group = host()->sceneItemGroup(identifier()))
        createItems(group);
}

void CCropCorrection::createItems(QGraphicsItemGroup *group)
{
    const auto editingRules = [this] {
        return picture().rules(host()->afterSceneRect().size(), m_constrainToImage);
    };
    m_items = new CCropGraphicsRect(host()->processEngine(), editingRules, group);
    connect(m_items, &CCropGraphicsRect::cropRectChanged, this, [this](const QRectF &rect) {
        m_manual.setRect(picture(), Crop::toFractions(rect, host()->afterSceneRect().size()));
        m_overlay->setCropRect(rect, host()->afterSceneRect());
    });
    connect(m_items, &CCropGraphicsRect::ratioChanged, this,
            [this](double ratio) { picture().setRatio(ratio); });

    const CCropRotateTool *rotateTool = m_items->rotateTool();
    connect(rotateTool, &CCropRotateTool::dragStarted, this, &CCropCorrection::startTurning);
    connect(rotateTool, &CCropRotateTool::angleIncremented, this, &CCropCorrection::turnPicture);
    connect(rotateTool, &CCropRotateTool::angleIncrementConfirmed, this,
            &CCropCorrection::rotationAngleIncrementConfirmed);
    connect(rotateTool, &CCropRotateTool::angleIncrementsCancelled, this,
            &CCropCorrection::cancelTurning);

    m_overlay = new CCropOverlayRect(currentMaskOpacity());
    host()->addSceneItem(m_overlay);
    m_overlay->hide();
    connect(group->scene(), &QGraphicsScene::sceneRectChanged, this,
            [this] { updateItems(false); });
}

void CCropCorrection::updateItems(bool isPictureNew)
{
    // Without a picture, the scene is as large as these items make it.
    if (!m_items || !m_overlay || dynamic_cast<ISceneInterface *>(m_items->scene())->isSceneEmpty())
        return;
    const QRectF scene = host()->afterSceneRect();
    const QRectF rect = Crop::toPixels(cropRect(), scene.size());
    m_items->setCropRect(rect, scene);
    m_overlay->setCropRect(rect, scene);
    // They come and go together with the picture that they belong to.
    if (!isPictureNew && scene.size() != host()->processEngine()->getSizeOfProcessedResultImage())
        return;
    host()->sceneItemGroup(identifier())->setVisible(isToolOpen());
    m_overlay->setVisible(isModuleEnabled() && isWholePictureNeeded());
}

void CCropCorrection::onUpdateCropSizeLabelUnits()
{
    if (m_items)
        m_items->sizeLabel()->updateSize();
}

// ---- Turning the picture under the crop

void CCropCorrection::startTurning()
{
    const QSizeF frame = picture().size();
    const IProcessEngine &engine = *host()->processEngine();
    m_turning = {.rect = Crop::toPixels(m_manual.rect(picture()), frame),
                 .frame = frame,
                 .crop = m_manual,
                 .angle = picture().angle(),
                 .wasOn = isTurned(engine),
                 .wasAutomatic = isTurnedAutomatically(engine)};
}

void CCropCorrection::cancelTurning()
{
    emit rotationAngleReverted(m_turning.angle);
    emit turningCancelled(m_turning.wasOn, m_turning.wasAutomatic);
    m_manual = m_turning.crop;
}

void CCropCorrection::turnPicture(double angle)
{
    emit rotationAngleIncremented(angle);
    // The frame stays where it is. The items follow with the picture.
    const QSizeF frame = picture().size();
    const Crop::Rules rules = picture().rules(frame, m_constrainToImage);
    const QRectF rect =
        Crop::shrunk(Crop::keptInPlace(m_turning.rect, m_turning.frame, rules), rules);
    m_manual.setRect(picture(), Crop::fits(rect, rules) ? Crop::toFractions(rect, frame)
                                                        : picture().automaticCrop());
}

// ---- The crop

bool CCropCorrection::isToolOpen() const
{
    return m_type == CropType::Manual && isCurrentCorrection();
}

bool CCropCorrection::isWholePictureNeeded() const
{
    const CBaseCorrectionModule *tool = host()->currentCorrection();
    return tool && tool->needsWholePicture();
}

bool CCropCorrection::isShapeChanging() const
{
    const CBaseCorrectionModule *tool = host()->currentCorrection();
    return tool && tool->changesShape();
}

QRectF CCropCorrection::cropRect() const
{
    switch (m_type) {
    case CropType::Automatic:
        return host()->processEngine()->isPictureLoaded()
                   ? host()->processEngine()->currentAutoCropRect(false)
                   : kWhole;
    case CropType::Manual:
        return m_manual.rect(picture());
    case CropType::None:
        break;
    }
    return kWhole;
}

void CCropCorrection::setCropType(CropType type)
{
    m_manualWaits = false;
    if (type == m_type)
        return;
    m_type = type;
    if (type != CropType::Manual)
        return;
    if (m_manual.isPlaced())
        m_manual.follow(picture());
    else
        m_manual.setRect(picture(), picture().automaticCrop());
}

// A crop that was left as the automatic one follows the corrections to come, as that does.
void CCropCorrection::dropUntouchedCrop()
{
    if (m_type != CropType::Manual || !m_manual.isAutomatic(picture()))
        return;
    setCropType(CropType::Automatic);
    m_manual.reset();
}

// While lines are drawn and the picture changes its shape, only the automatic crop makes sense.
void CCropCorrection::followGeometryTools()
{
    if (isShapeChanging() && m_type == CropType::Manual) {
        dropUntouchedCrop();
        m_manualWaits = std::exchange(m_type, CropType::Automatic) == CropType::Manual;
    } else if (!isShapeChanging() && m_manualWaits) {
        setCropType(CropType::Manual);
    }
}

void CCropCorrection::updateParametersInCE()
{
    IProcessEngine *engine = host()->processEngine();
    if (!engine->isPictureLoaded())
        return;
    followGeometryTools();
    m_constrainToImage = m_constrainToImage && canConstrainToImage();

    const QRectF rectBefore = engine->currentCropRect();
    if (!isToolOpen() && m_type != CropType::Automatic)
        engine->storeCropRect(cropRect());
    const bool isActive = isModuleEnabled() && !isWholePictureNeeded();
    const Juv::Value wasActive = engine->getCEParameter(CeKeys::CropActive);
    engine->addCEDictionaryParameters(
        {{"CropActive", isActive}, {"CropAuto", m_type == CropType::Automatic}});
    const bool isMoved = isActive && engine->currentCropRect() != rectBefore;
    if (wasActive.IsValid() && (wasActive.AsBool() != isActive || isMoved))
        engine->processLoResResultImage(true); // the user waits for it
    updateItems(false);
}

// ---- What the user does

void CCropCorrection::setModuleEnabled(bool enabled, bool)
{
    if (enabled == isModuleEnabled())
        return;
    storeModuleEnabled(enabled);
    CSettings().setValue(kIsOn, enabled);
    updateParametersInCE();
}

void CCropCorrection::activateCorrection(const QString &argument)
{
    if (argument == CropActions::ManualCrop)
        setCropType(CropType::Manual);
    else if (argument == CropActions::NoneCrop)
        setCropType(CropType::None);
    updateParametersInCE();
}

void CCropCorrection::touchAdditionalControl(const QString &argument)
{
    if (argument == CropActions::ManualCrop) {
        setCropType(CropType::Manual);
    } else if (argument == CropActions::AutoCrop) {
        setCropType(CropType::Automatic);
    } else if (argument == CropActions::NoneCrop) {
        setCropType(CropType::None);
    } else if (argument == CropActions::ConstrainToImage || argument == CropActions::FreeToImage) {
        m_constrainToImage = argument == CropActions::ConstrainToImage;
        CSettings().setValue(kIsConstrained, m_constrainToImage);
        if (m_constrainToImage && m_type == CropType::Manual && !m_manual.isInPicture(picture()))
            applyAutomaticCrop();
    } else {
        m_chosenRatio = argument.toDouble();
        const double ratio = picture().ratioLike(cropRect(), m_chosenRatio);
        if (m_type == CropType::Manual)
            m_manual.setRatio(picture(), ratio, m_constrainToImage);
        picture().setRatio(ratio);
    }
    updateParametersInCE();
}

void CCropCorrection::applyAutomaticCrop()
{
    host()->makeAction(identifier(), UserAction::AdditionalControlTouched, CropActions::AutoCrop);
    host()->makeAction(identifier(), UserAction::CorrectionApplyed, {});
}

void CCropCorrection::apply(bool *)
{
    dropUntouchedCrop();
    updateParametersInCE();
}

void CCropCorrection::resetCurrentCorrection()
{
    m_chosenRatio = AspectRatio::kPreserve;
    picture().setRatio(picture().ownRatio());
    if (m_type != CropType::Automatic && m_constrainToImage) {
        if (isToolOpen())
            applyAutomaticCrop();
        setCropType(CropType::Automatic);
        m_manual.reset();
    } else if (m_type == CropType::Manual) {
        m_manual.setRect(picture(), kWhole);
    }
    updateParametersInCE();
}

void CCropCorrection::resetModule(bool all)
{
    resetCurrentCorrection();
    if (all) {
        setCropType(CropType::Automatic);
        m_manual.reset();
        host()->makeAction(identifier(), UserAction::ModuleActivate, {});
    }
    updateParametersInCE();
    emit resetModuleUI();
}

// ---- Another picture

void CCropCorrection::resetForNewImage()
{
    m_type = CropType::Automatic;
    m_chosenRatio = AspectRatio::kPreserve;
    m_manual.reset();
    m_manualWaits = false;
    m_constrainToImage = CSettings().value(kIsConstrained, false).toBool();
    m_newImagePending = true;
    if (m_overlay)
        m_overlay->hide();
    emit resetModuleUI();
}

void CCropCorrection::startNewImage()
{
    m_newImagePending = false;
    const bool isOn = CSettings().value(kIsOn, true).toBool();
    IProcessEngine *engine = host()->processEngine();
    if (!engine->getCEParameter(CeKeys::CropActive).IsValid() && cropRect() == kWhole) {
        // What the module is about to write would only render the same picture again.
        engine->rememberParameters(
            {{"CropActive", isOn},
             {"CropAuto", true},
             {"CropRatio", CeUtils::aspectRatio(engine->originalImageSize())}});
    }
    host()->makeAction(identifier(),
                       isOn ? UserAction::ModuleActivate : UserAction::ModuleDeactivate, {});
    // The history begins with the picture as it is now.
    CUndoController::instance().resetUndoStack();
    CUndoController::instance().createUndoCommand();
}

void CCropCorrection::onPictureChanged()
{
    if (!host()->processEngine()->isPictureLoaded())
        return;
    if (m_type == CropType::Manual)
        CUndoController::instance().amendLastStep([this] {
            m_manual.follow(picture());
            updateParametersInCE();
        });
    updateItems(true);
}

// ---- Ratios

bool CCropCorrection::canConstrainToImage() const
{
    const IProcessEngine &engine = *host()->processEngine();
    const Juv::Value type = engine.getCEParameter(CeKeys::DistortionType);
    return !engine.getCEParameter(CeKeys::DistortionActive).AsBool() ||
           !(type == CeKeys::Auto || type == CeKeys::Barrel || type == CeKeys::Fisheye);
}

double CCropCorrection::currentRatio() const
{
    const double ratio = picture().ratio();
    for (const double named : {m_chosenRatio, AspectRatio::kPreserve}) {
        if (isRatioEqual(ratio, named))
            return named;
    }
    return ratio;
}

bool CCropCorrection::isRatioEqual(double a, double b) const
{
    return picture().isSameShape(a, b);
}

QString CCropCorrection::getAspectRatioInString() const
{
    return CHECK("CCropCorrection::getAspectRatioInString", m_settingsPanel,
                 "CCropSettings is not initialized")
               ? m_settingsPanel->aspectRatioText()
               : QString();
}

// ---- State

QByteArray CCropCorrection::serialize() const
{
    const IProcessEngine &engine = *host()->processEngine();
    QVariantMap state{
        {"baseCorrection", isModuleEnabled()},
        {"cropType", int(m_type)},
        {"constrainToImage", m_constrainToImage},
        {"aspectRatio", picture().ratio()},
        {"chosenRatio", m_chosenRatio},
        {"cropRotationAngle", picture().angle()},
        {"manualCropWaits", m_manualWaits},
        {kIsTurned, isTurned(engine)},
        {kIsTurnedAutomatically, isTurnedAutomatically(engine)},
    };
    m_manual.save(state);
    return writeStates(state);
}

void CCropCorrection::deserialize(const QByteArray &bytes, bool reprocess, const QString &)
{
    const QVariantMap state = readStates(bytes);
    if (state.isEmpty())
        return;
    storeModuleEnabled(state["baseCorrection"].toBool());
    m_type = CropType(std::clamp(state["cropType"].toInt(), 0, 2));
    m_constrainToImage = state["constrainToImage"].toBool();
    m_manual.restore(state);
    m_manualWaits = state["manualCropWaits"].toBool();
    m_chosenRatio = state["chosenRatio"].toDouble();

    // An undone step has brought these back already, a cancelled tool has not.
    const double ratio = state["aspectRatio"].toDouble();
    if (!qFuzzyCompare(ratio, picture().ratio()))
        picture().setRatio(ratio);
    const double angle = state["cropRotationAngle"].toDouble();
    if (std::abs(angle - picture().angle()) > 1e-9)
        emit rotationAngleReverted(angle);
    if (!reprocess) // else they come with the picture
        updateItems(false);
}

void CCropCorrection::restoreState(const QByteArray &state)
{
    CBaseCorrectionModule::restoreState(state);
    const QVariantMap before = readStates(state);
    emit turningCancelled(before[kIsTurned].toBool(), before[kIsTurnedAutomatically].toBool());
}

// ---- Widgets

CBaseCorrectionToolPane *CCropCorrection::createToolPaneWidget(QWidget *parent)
{
    if (m_type != CropType::Manual)
        return nullptr;
    auto *pane = new CCropToolPane(parent, host(), identifier());
    if (m_items && m_overlay) {
        connect(pane, &CCropToolPane::showGrid, m_items, &CCropGraphicsRect::setGridVisible);
        connect(pane, &CCropToolPane::backgroundOpacityChanged, m_overlay,
                &CCropOverlayRect::setBackgroundOpacity);
        m_items->setGridVisible(pane->isGridShown());
    }
    return pane;
}

CBaseCorrectionSettings *CCropCorrection::createSettingsWidget(QWidget *parent)
{
    m_settingsPanel = new CCropSettings(*this, parent);
    return m_settingsPanel;
}

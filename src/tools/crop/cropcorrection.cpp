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
#include "editor/basegraphicsscene.h"
#include "editor/undocontroller.h"
#include "processing/iprocessengine.h"
#include "tools/common/horizoninforce.h"
#include "utils/log.h"
#include "utils/serialization.h"
#include "utils/settings.h"

#include <QGraphicsItemGroup>

#include <cmath>

using JUV_NAMESPACE::CSettings;

namespace {

constexpr QRectF kWhole(0, 0, 1, 1);

const QString kIsOn = "CropCorrection/cropIsEnable";
const QString kIsConstrained = "CropCorrection/cropIsConstrainToImage";

// Names of values in the saved state
const QString kIsHorizonOn = "isHorizonOn";
const QString kIsHorizonAutomatic = "isHorizonAutomatic";

} // namespace

CCropCorrection::CCropCorrection() : CBaseCorrectionModule(CorrectionNumbers::Crop) {}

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
    connect(engine, &IProcessEngine::correctionsChanging, this,
            &CCropCorrection::followCorrections);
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
        return picture().rules(host()->afterSceneRect().size(), m_state.isConstrainedToImage);
    };
    m_items = new CCropGraphicsRect(host()->processEngine(), editingRules, group);
    connect(m_items, &CCropGraphicsRect::cropRectChanged, this, [this](const QRectF &rect) {
        if (!isToolOpen())
            return; // the tool is closed; its frame only waits for the next picture to go
        m_state.manual.setRect(picture(), Crop::toFractions(rect, host()->afterSceneRect().size()));
        m_overlay->setCropRect(rect, host()->afterSceneRect());
    });
    connect(m_items, &CCropGraphicsRect::editingStarted, this,
            [this] { m_cropBeforeDrag = m_state.manual; });
    connect(m_items, &CCropGraphicsRect::editingCancelled, this,
            [this] { m_state.manual = m_cropBeforeDrag; });
    connect(m_items, &CCropGraphicsRect::ratioChanged, this, [this](double ratio) {
        if (isToolOpen())
            picture().setRatio(ratio);
    });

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
    if (!m_items || !m_overlay ||
        qobject_cast<CBaseGraphicsScene *>(m_items->scene())->isSceneEmpty())
        return;
    const QRectF scene = host()->afterSceneRect();
    // They come, move and go together with the picture that they belong to.
    if (!isPictureNew && scene.size() != host()->processEngine()->getSizeOfProcessedResultImage())
        return;
    const QRectF rect = Crop::toPixels(cropRect(), scene.size());
    m_items->setCropRect(rect, scene);
    m_overlay->setCropRect(rect, scene);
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
    m_cropBeforeDrag = m_state.manual;
    const QSizeF frame = picture().size();
    const IProcessEngine &engine = *host()->processEngine();
    m_turning = {.rect = Crop::toPixels(m_state.manual.rect(picture()), frame),
                 .frame = frame,
                 .angle = picture().angle(),
                 .wasOn = isHorizonOn(engine),
                 .wasAutomatic = isHorizonAutomatic(engine)};
}

void CCropCorrection::cancelTurning()
{
    emit rotationAngleReverted(m_turning.angle);
    emit turningCancelled(m_turning.wasOn, m_turning.wasAutomatic);
    m_state.manual = m_cropBeforeDrag;
}

void CCropCorrection::turnPicture(double angle)
{
    emit rotationAngleIncremented(angle);
    // The frame stays where it is. The items follow with the picture.
    const QSizeF frame = picture().size();
    const Crop::Rules rules = picture().rules(frame, m_state.isConstrainedToImage);
    const QRectF rect =
        Crop::shrunk(Crop::keptInPlace(m_turning.rect, m_turning.frame, rules), rules);
    m_state.manual.setRect(picture(), Crop::fits(rect, rules) ? Crop::toFractions(rect, frame)
                                                              : picture().automaticCrop());
}

// ---- The crop

bool CCropCorrection::isToolOpen() const
{
    return cropType() == CropType::Manual && isCurrentCorrection();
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
    IProcessEngine &engine = *host()->processEngine();
    if (cropType() == CropType::Manual)
        return m_state.manual.rect(picture());
    const bool isAutomatic = cropType() == CropType::Automatic && engine.isPictureLoaded();
    return isAutomatic ? engine.currentAutoCropRect(false) : kWhole;
}

void CCropCorrection::updateParametersInCE()
{
    IProcessEngine *engine = host()->processEngine();
    if (!engine->isPictureLoaded())
        return;
    m_state.makeWay(picture(), isShapeChanging());
    m_state.isConstrainedToImage = m_state.isConstrainedToImage && canConstrainToImage();

    const QRectF rectBefore = engine->currentCropRect();
    if (!isToolOpen() && cropType() != CropType::Automatic)
        engine->storeCropRect(cropRect());
    const bool isActive = isModuleEnabled() && !isWholePictureNeeded();
    const Juv::Value wasActive = engine->getCEParameter(CeKeys::CropActive);
    engine->addCEDictionaryParameters(
        {{CeKeys::CropActive, isActive}, {CeKeys::CropAuto, cropType() == CropType::Automatic}});
    const bool isMoved = isActive && engine->currentCropRect() != rectBefore;
    if (wasActive.IsValid() && (wasActive.AsBool() != isActive || isMoved))
        engine->processLoResResultImage(true); // the user waits for it
    updateItems(false);
}

// In the new shape, the old crop would have another ratio.
void CCropCorrection::followCorrections()
{
    IProcessEngine &engine = *host()->processEngine();
    if (cropType() == CropType::Manual && isModuleEnabled() && !isWholePictureNeeded() &&
        engine.isPictureLoaded())
        engine.storeCropRect(cropRect());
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
        m_state.setType(picture(), CropType::Manual);
    else if (argument == CropActions::NoneCrop)
        m_state.setType(picture(), CropType::None);
    updateParametersInCE();
}

void CCropCorrection::touchAdditionalControl(const QString &argument)
{
    if (argument == CropActions::ManualCrop) {
        m_state.setType(picture(), CropType::Manual);
    } else if (argument == CropActions::AutoCrop) {
        m_state.setType(picture(), CropType::Automatic);
    } else if (argument == CropActions::NoneCrop) {
        m_state.setType(picture(), CropType::None);
    } else if (argument == CropActions::ConstrainToImage || argument == CropActions::FreeToImage) {
        m_state.isConstrainedToImage = argument == CropActions::ConstrainToImage;
        CSettings().setValue(kIsConstrained, m_state.isConstrainedToImage);
        if (m_state.isConstrainedToImage && cropType() == CropType::Manual &&
            !m_state.manual.isInPicture(picture()))
            applyAutomaticCrop();
    } else {
        m_state.makeWay(picture(), false); // a manual crop that waits gets the ratio, too
        m_state.chosenRatio = argument.toDouble();
        const double ratio = picture().ratioLike(cropRect(), m_state.chosenRatio);
        if (cropType() == CropType::Manual)
            m_state.manual.setRatio(picture(), ratio, m_state.isConstrainedToImage);
        picture().setRatio(ratio);
    }
    updateParametersInCE();
}

void CCropCorrection::takeKeyboard()
{
    if (m_items && isToolOpen())
        m_items->takeKeyboard();
}

void CCropCorrection::applyAutomaticCrop()
{
    host()->makeAction(identifier(), UserAction::AdditionalControlTouched, CropActions::AutoCrop);
    host()->makeAction(identifier(), UserAction::CorrectionApplyed, {});
}

void CCropCorrection::apply(bool *)
{
    m_state.dropUntouched(picture());
    updateParametersInCE();
}

void CCropCorrection::resetCurrentCorrection()
{
    m_state.chosenRatio = AspectRatio::kPreserve;
    picture().setRatio(picture().ownRatio());
    m_state.makeWay(picture(), false); // a manual crop that waits is reset, too
    if (cropType() == CropType::Manual && isShapeChanging()) {
        m_state.resetToAutomatic(); // the whole picture will have another shape
    } else if (cropType() != CropType::Automatic && m_state.isConstrainedToImage) {
        if (isToolOpen())
            applyAutomaticCrop();
        m_state.resetToAutomatic();
    } else if (cropType() == CropType::Manual) {
        m_state.manual.setRect(picture(), kWhole);
    } else {
        m_state.manual.reset(); // else the tool would bring it back
    }
    updateParametersInCE();
}

void CCropCorrection::resetModule(bool all)
{
    resetCurrentCorrection();
    if (all) {
        m_state.resetToAutomatic();
        host()->makeAction(identifier(), UserAction::ModuleActivate, {});
    }
    updateParametersInCE();
    emit resetModuleUI();
}

// ---- Another picture

void CCropCorrection::resetForNewImage()
{
    m_state = {};
    m_state.chosenRatio = AspectRatio::kPreserve;
    m_state.isConstrainedToImage = CSettings().value(kIsConstrained, false).toBool();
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
            {{CeKeys::CropActive, isOn},
             {CeKeys::CropAuto, true},
             {CeKeys::CropRatio, CeUtils::aspectRatio(engine->originalImageSize())}});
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
    if (cropType() == CropType::Manual)
        CUndoController::instance().amendLastStep([this] { updateParametersInCE(); });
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
    for (const double named : {m_state.chosenRatio, AspectRatio::kPreserve}) {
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
        {kEnabled, isModuleEnabled()},
        {"aspectRatio", picture().ratio()},
        {"cropRotationAngle", picture().angle()},
        {kIsHorizonOn, isHorizonOn(engine)},
        {kIsHorizonAutomatic, isHorizonAutomatic(engine)},
    };
    m_state.save(state);
    return writeStates(state);
}

void CCropCorrection::deserialize(const QByteArray &bytes, bool reprocess, const QString &)
{
    const QVariantMap state = readStates(bytes);
    if (state.isEmpty())
        return;
    storeModuleEnabled(state[kEnabled].toBool());
    m_state.restore(state);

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
    emit turningCancelled(before[kIsHorizonOn].toBool(), before[kIsHorizonAutomatic].toBool());
}

// ---- Widgets

CBaseCorrectionToolPane *CCropCorrection::createToolPaneWidget(QWidget *parent)
{
    if (cropType() != CropType::Manual)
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

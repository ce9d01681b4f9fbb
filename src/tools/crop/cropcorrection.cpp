#include "cropcorrection.h"

#include "bridge/enginekeys.h"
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

bool isNearlySame(const QRectF &a, const QRectF &b)
{
    constexpr double kNothing = 1e-6; // less than any pixel
    return std::abs(a.left() - b.left()) < kNothing && std::abs(a.top() - b.top()) < kNothing &&
           std::abs(a.right() - b.right()) < kNothing &&
           std::abs(a.bottom() - b.bottom()) < kNothing;
}

QRectF scaled(const QRectF &rect, QSizeF by)
{
    return {rect.x() * by.width(), rect.y() * by.height(), rect.width() * by.width(),
            rect.height() * by.height()};
}

QRectF normalized(const QRectF &rect, QSizeF frame)
{
    return frame.isEmpty() ? kWhole : scaled(rect, {1 / frame.width(), 1 / frame.height()});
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
    connect(host(), &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this,
            &CCropCorrection::updateParametersInCE);
    if (QGraphicsItemGroup *group = host()->sceneItemGroup(identifier()))
        createItems(group);
}

void CCropCorrection::createItems(QGraphicsItemGroup *group)
{
    const auto editingRules = [this] { return rules(host()->afterSceneRect().size()); };
    m_items = new CCropGraphicsRect(host()->processEngine(), editingRules, group);
    connect(m_items, &CCropGraphicsRect::cropRectChanged, this, [this](const QRectF &rect) {
        setManualRect(normalized(rect, host()->afterSceneRect().size()));
        m_overlay->setCropRect(rect, host()->afterSceneRect());
    });
    connect(m_items, &CCropGraphicsRect::ratioChanged, this,
            [this](double ratio) { picture().setRatio(ratio); });

    const CCropRotateTool *rotateTool = m_items->rotateTool();
    connect(rotateTool, &CCropRotateTool::dragStarted, this, [this] {
        const QSizeF frame = picture().size();
        m_turning = {scaled(manualRect(), frame), frame};
    });
    connect(rotateTool, &CCropRotateTool::angleIncremented, this, &CCropCorrection::turnPicture);
    connect(rotateTool, &CCropRotateTool::angleIncrementConfirmed, this,
            &CCropCorrection::rotationAngleIncrementConfirmed);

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
    const QRectF rect = scaled(cropRect(), scene.size());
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

void CCropCorrection::turnPicture(double angle)
{
    emit rotationAngleIncremented(angle);
    // The frame stays where it is. The items follow with the picture.
    const QSizeF frame = picture().size();
    const Crop::Rules rules = this->rules(frame);
    const QRectF rect =
        Crop::shrunk(Crop::keptInPlace(m_turning.rect, m_turning.frame, rules), rules);
    setManualRect(Crop::fits(rect, rules) ? normalized(rect, frame) : picture().automaticCrop());
}

// ---- The crop

bool CCropCorrection::isToolOpen() const
{
    return m_type == CropType::Manual && host()->currentCorrectionID() == identifier();
}

bool CCropCorrection::isWholePictureNeeded() const
{
    static const QStringList s_tools{CorrectionIds::Horizon, CorrectionIds::Keystoning,
                                     CorrectionIds::TiltShift, CorrectionIds::Warp};
    return isToolOpen() || s_tools.contains(host()->currentCorrectionID());
}

QRectF CCropCorrection::cropRect() const
{
    switch (m_type) {
    case CropType::Automatic:
        return host()->processEngine()->isPictureLoaded()
                   ? host()->processEngine()->currentAutoCropRect(false)
                   : kWhole;
    case CropType::Manual:
        return manualRect();
    case CropType::None:
        break;
    }
    return kWhole;
}

QRectF CCropCorrection::manualRect() const
{
    return picture().toDisplayed(m_manualRect.value_or(kWhole));
}

void CCropCorrection::setManualRect(const QRectF &rect)
{
    m_manualRect = picture().toStored(rect & kWhole);
    m_manualContent = picture().contentOf(rect & kWhole);
}

Crop::Rules CCropCorrection::rules(QSizeF frame) const
{
    return {.frame = frame,
            .picture = m_constrainToImage ? picture().outline(frame) : QPolygonF(),
            .ratio = picture().ratio(),
            .minimum = Crop::minimumSide(host()->processEngine()->originalImageSize())};
}

bool CCropCorrection::isManualRectInPicture() const
{
    const QSizeF frame = picture().size();
    return Crop::fits(scaled(manualRect(), frame),
                      {.frame = frame, .picture = picture().outline(frame)});
}

void CCropCorrection::setCropType(CropType type)
{
    m_manualWaits = false;
    if (type == m_type)
        return;
    m_type = type;
    if (type != CropType::Manual)
        return;
    if (m_manualRect)
        followPicture();
    else
        setManualRect(picture().automaticCrop());
}

// While lines are drawn and the picture changes its shape, only the automatic crop makes sense.
void CCropCorrection::followGeometryTools()
{
    const QString tool = host()->currentCorrectionID();
    const bool isShapeChanging =
        tool == CorrectionIds::Horizon || tool == CorrectionIds::Keystoning;
    if (isShapeChanging && m_type == CropType::Manual) {
        setCropType(CropType::Automatic);
        m_manualWaits = true;
    } else if (!isShapeChanging && m_manualWaits) {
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

void CCropCorrection::setModuleEnabled(bool enabled, const QStringList &)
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
        if (m_constrainToImage && m_type == CropType::Manual && !isManualRectInPicture())
            applyAutomaticCrop();
    } else {
        changeRatio(ratioFromText(argument));
    }
    updateParametersInCE();
}

void CCropCorrection::applyAutomaticCrop()
{
    host()->makeAction(identifier(), UserActions::AdditionalControlTouched, CropActions::AutoCrop);
    host()->makeAction(identifier(), UserActions::CorrectionApplyed, {});
}

void CCropCorrection::apply(bool *)
{
    // A crop that was left as the automatic one follows the corrections to come, as that does.
    if (m_type == CropType::Manual && isNearlySame(manualRect(), picture().automaticCrop())) {
        setCropType(CropType::Automatic);
        m_manualRect.reset();
    }
    updateParametersInCE();
}

void CCropCorrection::resetCurrentCorrection()
{
    picture().setRatio(picture().ownRatio());
    if (m_type != CropType::Automatic && m_constrainToImage) {
        if (isToolOpen())
            applyAutomaticCrop();
        setCropType(CropType::Automatic);
        m_manualRect.reset();
    } else if (m_type == CropType::Manual) {
        setManualRect(kWhole);
    }
    updateParametersInCE();
}

void CCropCorrection::resetModule(bool all)
{
    resetCurrentCorrection();
    if (all) {
        setCropType(CropType::Automatic);
        m_manualRect.reset();
        host()->makeAction(identifier(), UserActions::ModuleActivate, {});
    }
    updateParametersInCE();
    emit resetModuleUI();
}

// ---- Another picture

void CCropCorrection::resetForNewImage()
{
    m_type = CropType::Automatic;
    m_manualRect.reset();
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
    if (!picture().hasRatio())
        picture().setRatio(picture().ownRatio());
    const bool isOn = CSettings().value(kIsOn, true).toBool();
    host()->makeAction(identifier(),
                       isOn ? UserActions::ModuleActivate : UserActions::ModuleDeactivate, {});
    // The history begins with the picture as it is now.
    CUndoController::instance().resetUndoStack();
    CUndoController::instance().createUndoCommand();
}

void CCropCorrection::onPictureChanged()
{
    if (!host()->processEngine()->isPictureLoaded())
        return;
    if (m_newImagePending)
        startNewImage();
    if (m_type == CropType::Manual)
        CUndoController::instance().amendLastStep([this] {
            followPicture();
            updateParametersInCE();
        });
    updateItems(true);
}

// Always from what the user chose, so that a correction there and back leaves no trace.
void CCropCorrection::followPicture()
{
    const QRectF followed = picture().cropOf(m_manualContent);
    const QRectF rect = followed.isEmpty() ? picture().automaticCrop() : followed & kWhole;
    if (!isNearlySame(rect, manualRect()))
        m_manualRect = picture().toStored(rect);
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
    return isRatioEqual(ratio, AspectRatio::kPreserve) ? AspectRatio::kPreserve : ratio;
}

bool CCropCorrection::isRatioEqual(double a, double b) const
{
    const double first = a == 0 ? picture().ownRatio() : a;
    const double second = b == 0 ? picture().ownRatio() : b;
    // Actions carry ratios as text of six digits.
    const auto isSame = [](double a, double b) { return std::abs(a - b) < 1e-4 * std::abs(b); };
    return isSame(first, second) || (first > 0 && second > 0 && isSame(first, 1 / second));
}

QString CCropCorrection::getAspectRatioInString() const
{
    return CHECK("CCropCorrection::getAspectRatioInString", m_settingsPanel,
                 "CCropSettings is not initialized")
               ? m_settingsPanel->aspectRatioText()
               : QString();
}

// Lists have each shape once. The crop stays upright or lying; a ratio that is upright itself, as
// the user typed it, is taken as it is.
double CCropCorrection::ratioFromText(const QString &text) const
{
    double wanted = text.toDouble();
    if (wanted == AspectRatio::kUnconstrained)
        return wanted;
    const QRectF rect = scaled(cropRect(), picture().size());
    const double present = picture().ratio() > 0 ? picture().ratio() : rect.width() / rect.height();
    if (wanted == AspectRatio::kPreserve) {
        const double own = picture().ownRatio();
        wanted = present == 1 ? own : std::max(own, 1 / own);
    }
    return present < 1 && wanted > 1 ? 1 / wanted : wanted;
}

void CCropCorrection::changeRatio(double ratio)
{
    if (m_type == CropType::Manual) {
        const QSizeF frame = picture().size();
        Crop::Rules rules = this->rules(frame);
        rules.ratio = ratio;
        setManualRect(normalized(Crop::refitted(scaled(manualRect(), frame), rules), frame));
    }
    picture().setRatio(ratio);
}

// ---- State

QByteArray CCropCorrection::serialize() const
{
    return writeStates({
        {"baseCorrection", isModuleEnabled()},
        {"cropType", int(m_type)},
        {"constrainToImage", m_constrainToImage},
        {"aspectRatio", picture().ratio()},
        {"cropRotationAngle", picture().angle()},
        {"lastUsedManualCropRect", m_manualRect.value_or(QRectF())},
        {"manualCropContent", m_manualContent},
        {"manualCropWaits", m_manualWaits},
    });
}

void CCropCorrection::deserialize(const QByteArray &bytes, bool reprocess, const QString &)
{
    const QVariantMap state = readStates(bytes);
    if (state.isEmpty())
        return;
    storeModuleEnabled(state["baseCorrection"].toBool());
    m_type = CropType(std::clamp(state["cropType"].toInt(), 0, 2));
    m_constrainToImage = state["constrainToImage"].toBool();
    const QRectF rect = state["lastUsedManualCropRect"].toRectF();
    m_manualRect = rect.isEmpty() ? std::nullopt : std::optional(rect);
    m_manualContent = state["manualCropContent"].value<QPolygonF>();
    m_manualWaits = state["manualCropWaits"].toBool();

    // An undone step has brought these back already, a cancelled tool has not.
    const double ratio = state["aspectRatio"].toDouble();
    if (!qFuzzyCompare(ratio, picture().ratio()))
        picture().setRatio(ratio);
    const double angle = state["cropRotationAngle"].toDouble();
    if (std::abs(angle - picture().angle()) > 1e-9)
        emit rotationAngleReverted(angle);
    if (!reprocess) // else they come with the picture
        updateItems(false);
    if (m_settingsPanel)
        m_settingsPanel->modulesStateWasChanged();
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
    m_settingsPanel = new CCropSettings(this, host(), parent);
    connect(this, &CCropCorrection::resetModuleUI, m_settingsPanel, &CCropSettings::moduleReseted);
    return m_settingsPanel;
}

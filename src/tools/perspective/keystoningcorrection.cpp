#include "keystoningcorrection.h"

#include "bridge/enginekeys.h"
#include "bridge/keystoningpoints.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/undocontroller.h"
#include "keystoningsettings.h"
#include "keystoningtoolpane.h"
#include "keystoningtoolsdelayshow.h"
#include "tools/common/edge.h"
#include "tools/common/horizoninforce.h"
#include "tools/common/rectanglenode.h"
#include "utils/serialization.h"
#include "utils/settings.h"

#include <QGraphicsScene>

#include <utility>

using namespace Keystoning;

namespace {

const QString kVerticalLinesColorKey = "KC_SETTINGS_KEY_VERTICAL_LINE_COLOR";

const CCorrectionItems::Layout kCorners{
    {"LeftTop", "LeftBottom", "RightBottom", "RightTop"},
    {{"Left", 0, 1}, {"Right", 3, 2}, {"Top", 0, 3}, {"Bottom", 1, 2}},
    {0, 3, 2, 1},
};
const CCorrectionItems::Layout kEightPoints{
    {"8PointsLeftTop", "8PointsLeftBottom", "8PointsRightBottom", "8PointsRightTop",
     "8PointsBottomRight", "8PointsBottomLeft", "8PointsTopRight", "8PointsTopLeft"},
    {{"8PointsLeft", 0, 1}, {"8PointsRight", 2, 3}, {"8PointsTop", 7, 6}, {"8PointsBottom", 5, 4}},
    {7, 6, 3, 2, 4, 5, 1, 0},
};
constexpr int kPlumbLines = 2; // they come first

// Names of values in the saved state
const QString kMode = "keystoningCorrectionMode";
const QString kUpDown = "KeystoningUpDown";
const QString kLeftRight = "KeystoningLeftRight";
const QString kRatio = "keystoningHVRatio";
const QString kIntensity = "keystoningIntensity";
const QString kFirstActivation = "isFirstActivation";
const QString kToolInUse = "toolInUse";
const QString kMovedEdges = "autoPreviewMovedEdgesIds";
const QString kPreviewEnabled = "PreviewButtonEnabled";
const QString kCornerPoints = "itemsOnBeforeScene";
const QString kEightPointsPoints = "8PointsToolItemsOnBeforeScene";
const QString kHorizonBase = "horizonBase";
const QString kSideways = "linesSideways";

QColor verticalLinesColor()
{
    return QColor(JUV_NAMESPACE::CSettings().value(kVerticalLinesColorKey, "#0096ff").toString());
}

} // namespace

CKeystoningCorrection::CKeystoningCorrection()
    : CBaseKeystoningCorrection(CorrectionNumbers::Keystoning)
{
}

CKeystoningCorrection::~CKeystoningCorrection() = default;

void CKeystoningCorrection::doInitialize()
{
    CBaseKeystoningCorrection::doInitialize();
    m_corners = createCorrectionItems(kCorners, "AfterKeystoning");
    m_eightPoints = createCorrectionItems(kEightPoints, "AfterKeystoning");
    resetPointsToDefaultPositions();
    m_delayedShow = std::make_unique<CKeystoningToolsDelayShow>(*host()->processEngine());
    connect(m_delayedShow.get(), &CKeystoningToolsDelayShow::due, this,
            &CKeystoningCorrection::showToolItems);
}

QString CKeystoningCorrection::identifier() const
{
    return CorrectionIds::Keystoning;
}

QString CKeystoningCorrection::title() const
{
    return tr("PERSPECTIVE");
}

CBaseCorrectionSettings *CKeystoningCorrection::createSettingsWidget(QWidget *parent)
{
    return new CKeystoningSettings(*this, parent);
}

PictureShape CKeystoningCorrection::pictureShape() const
{
    return {host()->processEngine()->originalImageSize(), orientation()};
}

Mode CKeystoningCorrection::displayedMode() const
{
    return turned(m_mode, orientation());
}

bool CKeystoningCorrection::isAutoCorrectionAvalable(Mode displayedMode) const
{
    bool available = false;
    host()->processEngine()->getAutoValue(automaticValueType(turned(displayedMode, orientation())),
                                          &available);
    return available;
}

// ---- Choosing a tool

void CKeystoningCorrection::activateCorrection(const QString &word)
{
    const Mode mode = keystoningModeFromString(word);
    if (isManual(mode)) {
        activateTool(mode);
    } else if (isAutomatic(mode)) {
        if (isAutoCorrectionAvalable(mode))
            activateAutomatic(turned(mode, orientation()));
    } else {
        m_mode = Mode::None;
        applyHelper();
        hideToolItems();
    }
}

void CKeystoningCorrection::activateAutomatic(Mode mode)
{
    m_mode = mode;
    hideToolItems();
    const int intensity = Sliders::fromEngine(*host()->processEngine()).intensity;
    Juv::Dictionary parameters = Sliders{.intensity = intensity}.toParameters();
    parameters.SetValueForKey(CeKeys::KeystoningChangedBySlider, false);
    applyHelper(parameters);
}

void CKeystoningCorrection::activateTool(Mode mode)
{
    convertPointsFromOneToolModeToAnotherIfNeeded(mode);
    m_mode = mode;
    m_movedEdges.clear();
    host()->deactivateAllSceneItems();
    updateColors();
    showLinesOfMode();
    items()->scene()->clearFocus();

    if (std::exchange(m_toolInUse, true)) {
        // The picture changes when the user asks for a preview.
        showToolItems();
        setPreviewButtonEnabled(true);
    } else if (!applyHelper()) {
        m_delayedShow->show(); // the crop may still be removed for the tool
    }
}

void CKeystoningCorrection::convertPointsFromOneToolModeToAnotherIfNeeded(Mode newMode)
{
    if (m_mode == Mode::None)
        resetPointsToDefaultPositions();
    if (isAutomatic(m_mode)) {
        const QVariant found = host()->processEngine()->getAutoValue(automaticValueType(m_mode));
        const ToolPoints eight =
            orderedEightPoints(found.value<QList<QPointF>>(), pictureShape().size);
        if (!eight.isEmpty())
            m_eightPoints->setStoredPoints(eight);
    }
    const bool fromEight = isAutomatic(m_mode) || m_mode == Mode::EightPoints;
    if (fromEight && newMode != Mode::EightPoints) {
        const ToolPoints four =
            convert8PointsTo4Points(m_eightPoints->storedPoints(), newMode, pictureShape());
        if (!four.isEmpty())
            m_corners->setStoredPoints(four);
    } else if (isManual(m_mode) && !fromEight && newMode == Mode::EightPoints) {
        const ToolPoints eight = convert4PointsTo8Points(
            m_corners->storedPoints(), m_mode,
            {pictureShape().size, orientationOfLines(*host()->processEngine())});
        if (!eight.isEmpty())
            m_eightPoints->setStoredPoints(eight);
    }
}

void CKeystoningCorrection::resetPointsToDefaultPositions()
{
    // Plumb and level as seen: the horizon may have turned the picture.
    IProcessEngine &engine = *host()->processEngine();
    const double angle = horizonAngle(engine);
    const auto seen = [&](const Juv::ValueArray &points) {
        return turnedPoints(CeUtils::arrayToKeystoingPoints(points), -angle,
                            engine.originalImageSize());
    };
    const DefaultKeystoningPoints &points = CeUtils::defaultKeystoningPoints();
    m_corners->setStoredPoints(seen(points.fourPoints));
    m_eightPoints->setStoredPoints(seen(points.eightPoints));
}

// ---- The items on the picture

CCorrectionItems *CKeystoningCorrection::items() const
{
    return m_mode == Mode::EightPoints ? m_eightPoints : m_corners;
}

void CKeystoningCorrection::showLinesOfMode()
{
    m_corners->setVisible(m_mode != Mode::EightPoints);
    m_eightPoints->setVisible(m_mode == Mode::EightPoints);
    const QList<CEdge *> &edges = m_corners->edges();
    for (qsizetype i = 0; i < edges.size(); ++i)
        edges[i]->setVisible(m_mode !=
                             (i < kPlumbLines ? Mode::HorizontalLines : Mode::VerticalLines));
}

void CKeystoningCorrection::showToolItems()
{
    m_delayedShow->cancel();
    items()->followPicture();
    setToolVisible(true);
}

void CKeystoningCorrection::hideToolItems()
{
    m_delayedShow->cancel();
    setToolVisible(false);
    m_toolInUse = false;
}

void CKeystoningCorrection::transformOutParamsChanged()
{
    if (std::exchange(m_shownOrientation, orientation()) != orientation()) {
        updateColors();
        updateToolIcon();
        emit stateChanged();
    }
    if (isManual(m_mode) && isCurrentCorrection())
        showToolItems();
}

void CKeystoningCorrection::updateColors()
{
    const QColor color = loadEdgePenColor();
    for (CEdge *edge : m_corners->edges())
        edge->setColor(color);
    const QList<CEdge *> &edges = m_eightPoints->edges();
    for (qsizetype i = 0; i < edges.size(); ++i) {
        const bool seenPlumb = (i < kPlumbLines) != orientation().isTransposed();
        edges[i]->setColor(seenPlumb ? verticalLinesColor() : color);
    }
}

void CKeystoningCorrection::setToolColor(const QColor &color)
{
    CBaseKeystoningCorrection::setToolColor(color);
    updateColors();
}

void CKeystoningCorrection::setVertical8ptLinesColor(const QColor &color)
{
    JUV_NAMESPACE::CSettings().setValue(kVerticalLinesColorKey, color.name());
    updateColors();
}

LineToolPane *CKeystoningCorrection::newToolPane(QWidget *parent)
{
    if (!isManual(m_mode))
        return nullptr;
    auto *pane = new CKeystoningToolPane(parent, host());
    connect(pane, &CKeystoningToolPane::verticalLinesColorChanged, this,
            &CKeystoningCorrection::setVertical8ptLinesColor);
    return pane;
}

void CKeystoningCorrection::updateToolPane(LineToolPane &pane)
{
    if (isManual(m_mode))
        static_cast<CKeystoningToolPane &>(pane).showMode(displayedMode(), verticalLinesColor());
}

// ---- The user moves the lines

void CKeystoningCorrection::onNodeOrEdgePosChanged(QGraphicsObject *item, bool applyNow)
{
    m_changedByTool = true;
    const bool isPreviewDue = handlePointReleaseAfterMove(item);
    if (applyNow)
        applyHelper();
    else
        setPreviewButtonEnabled(true);
    pushMoveCommand(item);
    if (isPreviewDue)
        onPreviewClicked();
}

bool CKeystoningCorrection::handlePointReleaseAfterMove(QGraphicsObject *item)
{
    const auto *node = qobject_cast<CRectangleNode *>(item);
    const auto *line = qobject_cast<CEdge *>(item);
    const QList<CEdge *> moved = node ? node->edges() : line->from()->edges() + line->to()->edges();
    bool isPairMoved = false;
    for (const CEdge *edge : moved) {
        if (!edge->isVisible())
            continue;
        if (!m_movedEdges.contains(edge->objectName()))
            m_movedEdges.append(edge->objectName());
        isPairMoved = isPairMoved || m_movedEdges.contains(items()->opposite(edge)->objectName());
    }
    return node && isPairMoved && CKeystoningToolPane::isAutoPreviewOn();
}

void CKeystoningCorrection::onPreviewClicked()
{
    applyHelper();
    CUndoController::instance().createUndoCommand("Keystoning correction partially applied");
}

// ---- The correction as a whole

bool CKeystoningCorrection::applyHelper(Juv::Dictionary more)
{
    setPreviewButtonEnabled(false);
    if (!isModuleEnabled())
        return false;
    IProcessEngine &engine = *host()->processEngine();
    if (m_mode == Mode::None)
        return removeLines(engine);
    if (m_changedByTool)
        more.SetValueForKey(CeKeys::KeystoningChangedByTool, true);
    return applyLines(engine, m_mode, items()->storedPoints(), std::move(more));
}

void CKeystoningCorrection::setModuleEnabled(bool enabled, bool byUser)
{
    if (enabled == isModuleEnabled())
        return;
    storeModuleEnabled(enabled);
    IProcessEngine &engine = *host()->processEngine();
    if (enabled) {
        Juv::Dictionary parameters = m_sliders.toParameters();
        parameters.SetValueForKey(CeKeys::KeystoningActive, true);
        engine.addCEDictionaryParameters(parameters);
        // The user's tick restores the lines as they were. Tools start from the picture as it is
        // seen now.
        if (!byUser)
            engine.removeCEProperty(CeKeys::KeystoningTurned);
        applyHelper(); // before new lines, as a reset leaves old ones while switched off
        if (std::exchange(m_firstActivation, false) && byUser)
            activateCorrection(toString(Mode::AutoFull));
        return;
    }
    m_sliders = Sliders::fromEngine(engine);
    Juv::Dictionary parameters = Sliders().toParameters();
    parameters.SetValueForKey(CeKeys::KeystoningMode, "");
    if (!isAnyKeystoningEnabled())
        parameters.SetValueForKey(CeKeys::KeystoningActive, false);
    engine.addCEDictionaryParameters(parameters);
    hideToolItems();
}

void CKeystoningCorrection::touchAdditionalControl(const QString &)
{
    host()->processEngine()->changePropertyBool(CeKeys::KeystoningChangedBySlider, true);
}

void CKeystoningCorrection::apply(bool *applied)
{
    const bool changed = applyHelper();
    hideToolItems();
    if (applied)
        *applied = changed;
}

void CKeystoningCorrection::resetModule(bool all)
{
    if (isCurrentCorrection()) {
        resetCurrentCorrection();
    } else {
        if (std::exchange(m_mode, Mode::None) != Mode::None)
            resetPointsToDefaultPositions();
        applyHelper();
        hideToolItems();
    }
    IProcessEngine &engine = *host()->processEngine();
    m_sliders = {};
    engine.addCEDictionaryParameters(Sliders().toParameters());
    m_firstActivation = m_firstActivation || all;
    emit resetModuleUI();
    // Last, as moving sliders sets them again.
    m_changedByTool = false;
    engine.removeCEProperty(CeKeys::KeystoningChangedByTool);
    engine.removeCEProperty(CeKeys::KeystoningChangedBySlider);
}

void CKeystoningCorrection::resetCurrentCorrection()
{
    resetPointsToDefaultPositions();
    m_movedEdges.clear();
    applyHelper();
}

// ---- The saved state

void CKeystoningCorrection::restoreState(const QByteArray &state)
{
    CBaseKeystoningCorrection::restoreState(state);
    if (!isModuleEnabled() || m_mode == Mode::None)
        return;
    applyHelper();
    // To the engine these lines are new, and belong to the picture as it is shown now.
    const QVariantMap states = readStates(state);
    Juv::Dictionary before{{CeKeys::KeystoningHorizonBase, states.value(kHorizonBase).toDouble()}};
    if (states.value(kSideways).toBool() != orientation().isTransposed())
        before.SetValueForKey(CeKeys::KeystoningTurned, true);
    host()->processEngine()->addCEDictionaryParameters(before);
}

QByteArray CKeystoningCorrection::serialize() const
{
    const IProcessEngine &engine = *host()->processEngine();
    return writeStates({
        {kEnabled, isModuleEnabled()},
        {kMode, int(m_mode)},
        {kUpDown, m_sliders.upDown},
        {kLeftRight, m_sliders.leftRight},
        {kRatio, m_sliders.ratio},
        {kIntensity, m_sliders.intensity},
        {kFirstActivation, m_firstActivation},
        {kToolInUse, m_toolInUse},
        {kMovedEdges, m_movedEdges},
        {kPreviewEnabled, isPreviewButtonEnabled()},
        {kCornerPoints, QVariant::fromValue(m_corners->storedPoints())},
        {kEightPointsPoints, QVariant::fromValue(m_eightPoints->storedPoints())},
        {kHorizonBase, engine.getCEParameter(CeKeys::KeystoningHorizonBase).AsDouble()},
        {kSideways, orientationOfLines(engine).isTransposed()},
    });
}

void CKeystoningCorrection::deserialize(const QByteArray &state, bool reprocess, const QString &)
{
    const QVariantMap states = readStates(state);
    if (states.isEmpty())
        return;
    storeModuleEnabled(states.value(kEnabled).toBool());
    m_mode = Mode(std::clamp(states.value(kMode).toInt(), 0, int(Mode::AutoVertical)));
    m_sliders = {states.value(kUpDown).toInt(), states.value(kLeftRight).toInt(),
                 states.value(kRatio).toInt(), states.value(kIntensity, 100).toInt()};
    m_firstActivation = states.value(kFirstActivation).toBool();
    m_toolInUse = states.value(kToolInUse).toBool();
    m_movedEdges = states.value(kMovedEdges).toStringList();
    m_corners->setStoredPoints(states.value(kCornerPoints).value<ToolPoints>());
    m_eightPoints->setStoredPoints(states.value(kEightPointsPoints).value<ToolPoints>());

    m_delayedShow->cancel();
    showLinesOfMode();
    if (!isManual(m_mode) || !isCurrentCorrection())
        setToolVisible(false);
    else if (!reprocess)
        showToolItems(); // otherwise they show with the new picture
    setPreviewButtonEnabled(states.value(kPreviewEnabled).toBool());
    updateToolIcon();
}

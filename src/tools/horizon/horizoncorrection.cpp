#include "horizoncorrection.h"

#include "bridge/enginekeys.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "corrections/customundocommands.h"
#include "editor/basegraphicsscene.h"
#include "editor/undocontroller.h"
#include "horizonsettings.h"
#include "horizontoolpane.h"
#include "kit/drawing.h"
#include "processing/iprocessengine.h"
#include "tools/common/edge.h"
#include "tools/common/horizoninforce.h"
#include "tools/common/rectanglenode.h"
#include "utils/serialization.h"

#include <QApplication>
#include <QGraphicsSceneMouseEvent>

#include <algorithm>
#include <cmath>
#include <utility>

using Horizon::Tool;

namespace {

const CCorrectionItems::Layout kLine{{"LeftTop", "RightTop"}, {{"Top", 0, 1}}, {0, 1}};
constexpr double kLargestAngle = 90;

// Names of values in the saved state
const QString kTool = "correctionMode";
const QString kAngle = "rotationAngle";
const QString kProposedAngle = "intermediateRotationAngle";
const QString kFirstActivation = "isFirstActivation";
const QString kPreviewEnabled = "PreviewButtonEnabled";
const QString kLinePoints = "itemsOnBeforeScene";

// The angle at which switching the correction on changes nothing: that beside which the perspective
// was set, as far as that is in force.
double neutralAngle(const IProcessEngine &engine)
{
    if (engine.getCEParameter(CeKeys::KeystoningMode).AsString().empty())
        return 0;
    const Juv::Value intensity = engine.getCEParameter(CeKeys::KeystoningBlendingIntensity);
    return engine.getCEParameter(CeKeys::KeystoningHorizonBase).AsDouble() *
           (intensity.IsNumber() ? intensity.AsDouble() / 100 : 1);
}

} // namespace

CHorizonCorrection::CHorizonCorrection() : CBaseKeystoningCorrection(CorrectionNumbers::Horizon) {}

void CHorizonCorrection::doInitialize()
{
    CBaseKeystoningCorrection::doInitialize();
    m_line = createCorrectionItems(kLine, "AfterHorizon");
    connect(m_line->nodes()[1], &DragItem::dragCancelled, this, &CHorizonCorrection::cancelDrawing);
    if (const auto *scene = qobject_cast<CBaseGraphicsScene *>(m_line->scene())) {
        connect(scene, &CBaseGraphicsScene::sceneMousePressEvent, this,
                &CHorizonCorrection::onSceneMousePressEvent);
        connect(scene, &CBaseGraphicsScene::sceneMouseMoveEventWithButtonsPressed, this,
                &CHorizonCorrection::onSceneMouseMoveEventWithButtonsPressed);
    }
}

QString CHorizonCorrection::identifier() const
{
    return CorrectionIds::Horizon;
}

QString CHorizonCorrection::title() const
{
    return tr("HORIZON");
}

CBaseCorrectionSettings *CHorizonCorrection::createSettingsWidget(QWidget *parent)
{
    return new CHorizonSettings(*this, parent);
}

LineToolPane *CHorizonCorrection::newToolPane(QWidget *parent)
{
    const bool isLineTool = m_tool == Tool::LevelLine || m_tool == Tool::PlumbLine;
    return isLineTool ? new CHorizonToolPane(parent, host()) : nullptr;
}

void CHorizonCorrection::updateToolPane(LineToolPane &pane)
{
    pane.setIcon(m_tool == Tool::PlumbLine ? ":/icons/horizon/horizon_vertical_idle.svg"
                                           : ":/icons/horizon/horizon_horizontal_idle.svg");
}

void CHorizonCorrection::setToolColor(const QColor &color)
{
    CBaseKeystoningCorrection::setToolColor(color);
    for (CEdge *edge : m_line->edges())
        edge->setColor(color);
}

// ---- The tools

void CHorizonCorrection::activateCorrection(const QString &word)
{
    if (word == HorizonActions::LevelLine) {
        startToolUsage(Tool::LevelLine);
    } else if (word == HorizonActions::PlumbLine) {
        startToolUsage(Tool::PlumbLine);
    } else if (word == HorizonActions::Automatic) {
        const std::optional<double> angle = automaticAngle();
        if (!angle)
            return;
        m_tool = Tool::Automatic;
        setAngle(*angle);
        applyHorizonToEngine();
        stopToolUsage();
    } else {
        m_tool = Tool::None;
        setAngle(0);
        applyHorizonToEngine();
        // Else the picture would turn back by the angle beside which its perspective was set.
        host()->processEngine()->removeCEProperty(CeKeys::KeystoningHorizonBase);
        stopToolUsage();
    }
}

void CHorizonCorrection::startToolUsage(Tool tool)
{
    if (std::exchange(m_tool, tool) != tool)
        m_line->setStoredPoints({});
    host()->deactivateAllSceneItems();
    setToolColor(loadEdgePenColor());
    m_line->scene()->clearFocus();
    if (!applyHorizonToEngine()) {
        placeLine();
        setToolVisible(true);
    }
}

void CHorizonCorrection::stopToolUsage()
{
    setToolVisible(false);
}

bool CHorizonCorrection::isLineToolOpen() const
{
    return isCurrentCorrection() && (m_tool == Tool::LevelLine || m_tool == Tool::PlumbLine);
}

void CHorizonCorrection::transformOutParamsChanged()
{
    const ImageOrientation before = std::exchange(m_shownOrientation, orientation());
    if (before.isTransposed() != m_shownOrientation.isTransposed())
        m_line->setStoredPoints({}); // what was level is plumb now
    if (before.isMirrored() != m_shownOrientation.isMirrored())
        announceAngle();
    if (m_tool == Tool::Automatic && isModuleEnabled()) {
        // Other corrections change the automatic angle, or leave none.
        setAngle(automaticAngle().value_or(0));
    } else if (isLineToolOpen()) {
        placeLine();
        setToolVisible(true);
    }
}

void CHorizonCorrection::placeLine()
{
    const QRectF scene = m_line->scene()->sceneRect();
    if (m_line->storedPoints().isEmpty()) {
        const QPointF reach = m_tool == Tool::PlumbLine ? QPointF(0, scene.height() / 4)
                                                        : QPointF(scene.width() / 4, 0);
        m_line->setScenePoints({scene.center() - reach, scene.center() + reach});
        return;
    }
    m_line->followPicture();
    const QList<QPointF> ends = m_line->allPoints();
    if (scene.contains(ends[0]) && scene.contains(ends[1]))
        return;
    // A crop shows only a part of it.
    if (const std::optional<QLineF> inside = clippedLine({ends[0], ends[1]}, scene))
        m_line->setScenePoints({inside->p1(), inside->p2()});
}

// ---- Lines

void CHorizonCorrection::onNodeOrEdgePosChanged(QGraphicsObject *item, bool applyNow)
{
    const QList<QPointF> ends = m_line->allPoints();
    const QLineF line = Horizon::aspectCorrectedLine(
        {ends[0], ends[1]}, host()->processEngine()->afterDictionaryCopy(), orientation());
    m_changedByTool = true;
    proposeAngle(rotationAngle() + Horizon::angleFromLine(line, m_tool));
    if (std::exchange(m_drawing, Drawing::No) == Drawing::Line) {
        onPreviewClicked();
        return;
    }
    if (applyNow)
        applyHorizonToEngine();
    else
        setPreviewButtonEnabled(true);
    pushMoveCommand(item);
}

void CHorizonCorrection::onPreviewClicked()
{
    applyHorizonToEngine();
    CUndoController::instance().createUndoCommand("Horizon correction partially applied");
}

void CHorizonCorrection::onSceneMousePressEvent(QGraphicsSceneMouseEvent *event)
{
    m_drawing = Drawing::No;
    if (!isLineToolOpen() || event->isAccepted() || event->buttons() != Qt::LeftButton)
        return;
    m_drawing = Drawing::Pressed;
    event->accept();
}

void CHorizonCorrection::onSceneMouseMoveEventWithButtonsPressed(QGraphicsSceneMouseEvent *event)
{
    const QPoint way = event->screenPos() - event->buttonDownScreenPos(Qt::LeftButton);
    if (m_drawing != Drawing::Pressed || way.manhattanLength() < QApplication::startDragDistance())
        return;
    const QPointF start = event->buttonDownScenePos(Qt::LeftButton);
    CRectangleNode *end = m_line->nodes()[1];
    if ((end->bounded(start) - start).manhattanLength() > 1)
        return; // it begins beside the picture
    m_drawing = Drawing::Line;
    m_lineBefore = m_line->storedPoints();
    m_line->setStoredPoints({});
    m_line->setScenePoints({start, end->bounded(event->scenePos())});
    end->startMouseDrag(event);
    event->accept();
}

void CHorizonCorrection::cancelDrawing()
{
    if (std::exchange(m_drawing, Drawing::No) != Drawing::Line)
        return;
    m_line->setStoredPoints(m_lineBefore);
    placeLine();
}

// ---- The angle

std::optional<double> CHorizonCorrection::automaticAngle() const
{
    bool available = false;
    const QVariant angle =
        host()->processEngine()->getAutoValue(AutoValueType::Horizon, &available);
    if (!available)
        return {};
    return asSeen(angle.toDouble());
}

// In a mirrored picture, clockwise is the other way round. Also converts back.
double CHorizonCorrection::asSeen(double storedAngle) const
{
    return orientation().isMirrored() ? 0.0 - storedAngle : storedAngle; // never -0
}

void CHorizonCorrection::proposeAngle(double angle)
{
    m_proposedAngle = asSeen(std::clamp(angle, -kLargestAngle, kLargestAngle));
    announceAngle();
}

void CHorizonCorrection::announceAngle()
{
    emit onRotationAngleWasChanged(std::round(asSeen(m_proposedAngle) * 10) / 10);
}

void CHorizonCorrection::setAngle(double angle)
{
    proposeAngle(angle);
    m_angle = m_proposedAngle;
}

void CHorizonCorrection::setRotationAngle(double angle)
{
    const bool wasAutomatic = m_tool == Tool::Automatic;
    if (wasAutomatic)
        m_tool = Tool::None;
    m_line->setStoredPoints({}); // it was drawn for another angle
    setAngle(angle);
    host()->processEngine()->addCEDictionaryParametersFast(engineParameters());
    if (wasAutomatic)
        emit stateChanged();
}

void CHorizonCorrection::turnByHand(double angle)
{
    if (!isModuleEnabled())
        host()->makeAction(identifier(), UserAction::AdditionalControlTouched,
                           CeKeys::KeystoningHorizon.toString());
    setRotationAngle(angle);
}

void CHorizonCorrection::rotationAngleIncremented(double delta)
{
    if (qFuzzyIsNull(delta))
        return;
    if (!isModuleEnabled()) { // from the picture as it is seen now
        m_tool = Tool::None;
        setAngle(asSeen(neutralAngle(*host()->processEngine())));
    }
    turnByHand(rotationAngle() + delta);
}

void CHorizonCorrection::rotationAngleIncrementConfirmed()
{
    CUndoController::instance().pushUndoCommand(
        new CSliderCustomUndoCommnd("Slider value changed", CeKeys::KeystoningHorizon));
}

void CHorizonCorrection::rotationAngleReverted(double angle)
{
    if (!qFuzzyIsNull(angle - rotationAngle()))
        turnByHand(angle);
}

void CHorizonCorrection::turningCancelled(bool wasOn, bool wasAutomatic)
{
    if (!wasOn && isModuleEnabled())
        host()->makeAction(identifier(), UserAction::ModuleDeactivate, {});
    if (wasAutomatic && m_tool != Tool::Automatic)
        activateCorrection(HorizonActions::Automatic);
}

// ---- The engine's parameters

Juv::Dictionary CHorizonCorrection::engineParameters()
{
    const bool isAutomatic = m_tool == Tool::Automatic;
    Juv::Dictionary parameters{
        {CeKeys::KeystoningActive, isAnyKeystoningEnabled()},
        {CeKeys::KeystoningHorizonActive, isModuleEnabled()},
        {CeKeys::KeystoningHorizonAuto, isAutomatic},
    };
    if (!isAutomatic) {
        parameters.SetValueForKey(CeKeys::KeystoningHorizon, m_angle);
        // An automatic perspective includes the angle that was found beside it.
        IProcessEngine &engine = *host()->processEngine();
        if (isHorizonAutomatic(engine) &&
            engine.getCEParameter(CeKeys::KeystoningMode) == CeKeys::Auto)
            parameters.SetValueForKey(CeKeys::KeystoningHorizonBase, horizonAngle(engine));
    }
    if (m_changedByTool)
        parameters.SetValueForKey(CeKeys::HorizonChangedByTool, true);
    return parameters;
}

bool CHorizonCorrection::applyHorizonToEngine()
{
    m_angle = m_proposedAngle;
    setPreviewButtonEnabled(false);
    return isModuleEnabled() &&
           host()->processEngine()->addCEDictionaryParameters(engineParameters());
}

void CHorizonCorrection::setModuleEnabled(bool enabled, bool byUser)
{
    if (enabled == isModuleEnabled())
        return;
    // Tools and the slider start from the picture as it is seen now.
    if (enabled && !byUser && m_tool == Tool::Automatic)
        activateCorrection(HorizonActions::None);
    storeModuleEnabled(enabled);
    if (enabled) {
        if (std::exchange(m_firstActivation, false) && byUser)
            activateCorrection(HorizonActions::Automatic);
        applyHorizonToEngine();
        return;
    }
    if (m_tool == Tool::Automatic)
        setAngle(0); // found anew when it is on again
    Juv::Dictionary parameters{{CeKeys::KeystoningHorizonActive, false},
                               {CeKeys::KeystoningHorizonAuto, false},
                               {CeKeys::KeystoningHorizon, 0.0}};
    if (!isAnyKeystoningEnabled())
        parameters.SetValueForKey(CeKeys::KeystoningActive, false);
    host()->processEngine()->addCEDictionaryParameters(parameters);
    stopToolUsage();
}

void CHorizonCorrection::touchAdditionalControl(const QString &)
{
    host()->processEngine()->changePropertyBool(CeKeys::HorizonChangedBySlider, true);
}

void CHorizonCorrection::apply(bool *applied)
{
    const bool changed = applyHorizonToEngine();
    stopToolUsage();
    if (applied)
        *applied = changed;
}

void CHorizonCorrection::resetCurrentCorrection()
{
    m_line->setStoredPoints({});
    setAngle(0);
    if (!applyHorizonToEngine())
        placeLine();
}

void CHorizonCorrection::resetModule(bool all)
{
    if (!isCurrentCorrection()) {
        m_tool = Tool::None;
        stopToolUsage();
    }
    resetCurrentCorrection();
    m_firstActivation = m_firstActivation || all;
    emit resetModuleUI();
    // Last, as moving the slider sets them again.
    m_changedByTool = false;
    IProcessEngine &engine = *host()->processEngine();
    engine.removeCEProperty(CeKeys::KeystoningHorizonBase);
    engine.removeCEProperty(CeKeys::HorizonChangedByTool);
    engine.removeCEProperty(CeKeys::HorizonChangedBySlider);
}

// ---- The saved state

QByteArray CHorizonCorrection::serialize() const
{
    return writeStates({
        {kEnabled, isModuleEnabled()},
        {kTool, int(m_tool)},
        {kAngle, m_angle},
        {kProposedAngle, m_proposedAngle},
        {kFirstActivation, m_firstActivation},
        {kPreviewEnabled, isPreviewButtonEnabled()},
        {kLinePoints, QVariant::fromValue(m_line->storedPoints())},
    });
}

void CHorizonCorrection::deserialize(const QByteArray &state, bool reprocess, const QString &)
{
    const QVariantMap states = readStates(state);
    if (states.isEmpty())
        return;
    storeModuleEnabled(states.value(kEnabled).toBool());
    m_tool = Tool(std::clamp(states.value(kTool).toInt(), 0, int(Tool::Automatic)));
    m_angle = states.value(kAngle).toDouble();
    m_proposedAngle = states.value(kProposedAngle).toDouble();
    announceAngle();
    m_firstActivation = states.value(kFirstActivation).toBool();
    m_line->setStoredPoints(states.value(kLinePoints).value<QList<QPointF>>());
    m_shownOrientation = orientation(); // undone turns leave the line alone

    if (!isLineToolOpen()) {
        setToolVisible(false);
    } else if (!reprocess) { // otherwise it is placed with the new picture
        placeLine();
        setToolVisible(true);
    }
    setPreviewButtonEnabled(states.value(kPreviewEnabled).toBool());
    updateToolIcon();
}

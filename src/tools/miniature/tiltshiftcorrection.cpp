#include "tiltshiftcorrection.h"

#include "bridge/enginekeys.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/basegraphicsscene.h"
#include "editor/linepatterns.h"
#include "editor/undocontroller.h"
#include "editor/zoomcontroller.h"
#include "processing/iprocessengine.h"
#include "tiltshiftitemgroup.h"
#include "tiltshiftsettings.h"
#include "tools/common/linetoolpane.h"
#include "tools/common/picturemap.h"
#include "utils/serialization.h"

#include <QGraphicsItemGroup>

using namespace TiltShift;

namespace {

const QString kOrientation = "ImageOrientation";
const QString kBlurShape = "blurShape";
const QString kCenter = "center";
const QString kPosSymmetric = "posSymmetric";
const QString kBlurSymmetric = "blurSymmetric";

QVariantList stateOf(const Gradient &gradient)
{
    return {gradient.blurRadius, gradient.angle, gradient.start, gradient.end};
}

Gradient gradientOf(const QVariant &state)
{
    const QVariantList values = state.toList();
    if (values.size() != 4)
        return {};
    return {values[0].toInt(), values[1].toDouble(), values[2].toDouble(), values[3].toDouble()};
}

Juv::ValueArray arrayOf(QPointF point)
{
    return {point.x(), point.y()};
}

} // namespace

CTiltShiftCorrection::CTiltShiftCorrection()
    : CBaseCorrectionModule(CorrectionNumbers::TiltShift), m_blurShape(blurShapes().first())
{
}

QString CTiltShiftCorrection::identifier() const
{
    return CorrectionIds::TiltShift;
}

// ---- Items on the picture

void CTiltShiftCorrection::doInitialize()
{
    connect(host()->processEngine(), &IProcessEngine::transformOutParamsChanged, this,
            &CTiltShiftCorrection::onPictureChanged);
    connect(host()->processEngine(), &IProcessEngine::fileOpenCompleted, this,
            [this] { m_orientation = host()->processEngine()->currentImageOrientation(); });
    connect(host(), &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this,
            &CTiltShiftCorrection::updateItems);
    if (host()->sceneItemGroup(identifier()))
        createItems();
}

void CTiltShiftCorrection::createItems()
{
    m_items = new CTiltShiftItemGroup(host()->sceneItemGroup(identifier()));
    m_items->setColor(loadEdgePenColor());
    connect(m_items, &CTiltShiftItemGroup::paramsChanged, this,
            &CTiltShiftCorrection::onParamsChanged);
    connect(m_items->scene(), &QGraphicsScene::sceneRectChanged, m_items,
            &CTiltShiftItemGroup::setPicture);
    connect(&CZoomController::instance(), &CZoomController::zoomChanged, m_items,
            &CTiltShiftItemGroup::updatePositions);
    if (const auto *scene = qobject_cast<CBaseGraphicsScene *>(m_items->scene()))
        connect(scene, &CBaseGraphicsScene::hovered, m_items, &CTiltShiftItemGroup::setHovered);
}

void CTiltShiftCorrection::onPictureChanged()
{
    const IProcessEngine &engine = *host()->processEngine();
    const ImageOrientation orientation = engine.currentImageOrientation();
    if (orientation != m_orientation) {
        // An effect that nobody has used yet begins level, however the picture is turned.
        if (isModuleEnabled() || m_params != Params())
            m_params =
                reoriented(m_params, m_orientation, orientation, PictureMap(engine).wholeSize());
        m_orientation = orientation;
    }
    // In a picture of another shape the lines lie elsewhere, and the blur with them.
    CUndoController::instance().amendLastStep([this] { updateEngine(); });
    updateItems();
}

void CTiltShiftCorrection::updateItems()
{
    if (!m_items)
        return;
    const bool isOpen = isCurrentCorrection();
    QGraphicsItemGroup *group = host()->sceneItemGroup(identifier());
    if (isOpen && (!group->isVisible() || m_items->params() != m_params))
        m_items->setHovered(true); // the user sees what has changed
    group->setVisible(isOpen);
    m_items->setParams(m_params);
}

void CTiltShiftCorrection::setToolColor(const QColor &color)
{
    saveEdgePenColor(color);
    if (m_items)
        m_items->setColor(color);
}

// ---- The effect

void CTiltShiftCorrection::onParamsChanged(const Params &params)
{
    m_params = params;
    updateEngine();
    host()->processEngine()->processLoResResultImage(true); // the blur follows the hand
}

void CTiltShiftCorrection::updateEngine()
{
    IProcessEngine *engine = host()->processEngine();
    if (!isModuleEnabled()) {
        for (const CCEDualString key : {CeKeys::TiltShiftActive, CeKeys::TiltShiftGradient1,
                                        CeKeys::TiltShiftGradient2, CeKeys::TiltShiftBlurShapeID})
            engine->removeCEProperty(key);
        return;
    }
    engine->addCEDictionaryParameters(
        {{CeKeys::TiltShiftActive, true},
         {CeKeys::TiltShiftGradient1, gradientDictionary(Side::Top)},
         {CeKeys::TiltShiftGradient2, gradientDictionary(Side::Bottom)},
         {CeKeys::TiltShiftBlurShapeID, m_blurShape}});
}

// The engine knows the picture as it is stored.
Juv::Dictionary CTiltShiftCorrection::gradientDictionary(Side side) const
{
    const QSizeF picture = PictureMap(*host()->processEngine()).wholeSize();
    const Gradient &gradient = m_params.gradient(side);
    const auto stored = [&](double distance) {
        return arrayOf(
            m_orientation.mapNormalizedPoint(pointAt(m_params, side, distance, picture)));
    };
    return {{CeKeys::BlurRadius, gradient.blurRadius},
            {CeKeys::NoCorrectionPoint, stored(gradient.start)},
            {CeKeys::FullCorrectionPoint, stored(gradient.end)}};
}

void CTiltShiftCorrection::setPosSymmetric(bool symmetric)
{
    m_params = withPosSymmetric(m_params, symmetric);
    updateEngine();
    updateItems();
}

void CTiltShiftCorrection::setBlurSymmetric(bool symmetric)
{
    m_params = withBlurSymmetric(m_params, symmetric);
    updateEngine();
    updateItems();
}

void CTiltShiftCorrection::setBlurShape(CCEDualString shape)
{
    m_blurShape = shape;
    updateEngine();
}

void CTiltShiftCorrection::setModuleEnabled(bool enabled, bool)
{
    if (enabled == isModuleEnabled())
        return;
    storeModuleEnabled(enabled);
    updateEngine();
}

void CTiltShiftCorrection::activateCorrection(const QString &)
{
    setToolColor(loadEdgePenColor()); // other tools may have changed it
    updateEngine();
}

// The engine has followed every change already.
void CTiltShiftCorrection::apply(bool *) {}

void CTiltShiftCorrection::resetModule(bool)
{
    onPictureChanged(); // which may not be announced yet
    m_params = {};
    m_blurShape = blurShapes().first();
    updateEngine();
    updateItems();
    emit resetModuleUI();
}

// ---- State

QByteArray CTiltShiftCorrection::serialize() const
{
    return writeStates({
        {kEnabled, isModuleEnabled()},
        {kOrientation, m_orientation.value()},
        {kBlurShape, m_blurShape.toString()},
        {kCenter, m_params.center},
        {"top", stateOf(m_params.top)},
        {"bottom", stateOf(m_params.bottom)},
        {kPosSymmetric, m_params.posSymmetric},
        {kBlurSymmetric, m_params.blurSymmetric},
    });
}

void CTiltShiftCorrection::deserialize(const QByteArray &state, bool, const QString &)
{
    const QVariantMap states = readStates(state);
    if (states.isEmpty())
        return;
    storeModuleEnabled(states.value(kEnabled).toBool());
    m_orientation = ImageOrientation(states.value(kOrientation).toInt());
    m_blurShape = blurShapeFromName(states.value(kBlurShape).toString());
    m_params = {.center = states.value(kCenter, Params().center).toPointF(),
                .top = gradientOf(states.value("top")),
                .bottom = gradientOf(states.value("bottom")),
                .posSymmetric = states.value(kPosSymmetric, true).toBool(),
                .blurSymmetric = states.value(kBlurSymmetric, true).toBool()};
    updateEngine(); // a cancelled tool brings only this state back
    updateItems();
}

// ---- Widgets

CBaseCorrectionToolPane *CTiltShiftCorrection::createToolPaneWidget(QWidget *parent)
{
    auto *pane = new LineToolPane(parent, host(), identifier());
    pane->setIcon(":/icons/tiltshift/tilshift_idle.svg");
    pane->setLineColor(loadEdgePenColor());
    pane->hidePreviewButton();
    connect(pane, &LineToolPane::onColorChanged, this, &CTiltShiftCorrection::setToolColor);
    return pane;
}

CBaseCorrectionSettings *CTiltShiftCorrection::createSettingsWidget(QWidget *parent)
{
    return new CTiltShiftSettings(*this, parent);
}

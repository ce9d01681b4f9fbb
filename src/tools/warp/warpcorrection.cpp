#include "warpcorrection.h"

#include "bridge/enginekeys.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/basegraphicsscene.h"
#include "editor/undocontroller.h"
#include "editor/zoomcontroller.h"
#include "kit/messagebox.h"
#include "processing/iprocessengine.h"
#include "processing/picturecorrections.h"
#include "reshapeundocommands.h"
#include "utils/log.h"
#include "utils/serialization.h"
#include "utils/settings.h"
#include "warpanamorphosisoptions.h"
#include "warpgrid.h"
#include "warpperspectivetool.h"
#include "warpsettings.h"
#include "warptoolpane.h"

#include <QApplication>
#include <QGraphicsItemGroup>

using JUV_NAMESPACE::CSettings;
using Warp::GridSize;

namespace {

constexpr GridSize kUsualSize{4, 4};
const QString kColor = "JuvWarpColor";

QColor gridColor()
{
    return QColor(CSettings().value(kColor, "#0000ff").toString());
}

Juv::Dictionary parametersOf(const Warp::WarpLattice &lattice)
{
    const Juv::Size points = lattice.size().points();
    return Processing::WarpGrid{.displayPoints = {},
                                .inPoints = lattice.inputPoints(),
                                .outPoints = lattice.points(),
                                .pointsPerRow = points.width,
                                .pointsPerColumn = points.height}
        .parameters();
}

const char *stepTextOf(AbstractWarpGridOptionsWidget::EditMode mode)
{
    switch (mode) {
    case AbstractWarpGridOptionsWidget::ModeScale:
        return "Warp grid points scaled";
    case AbstractWarpGridOptionsWidget::ModeRotate:
        return "Warp grid points rotated";
    default:
        return "Warp grid point moved";
    }
}

} // namespace

CWarpCorrection::CWarpCorrection() : CBaseCorrectionModule(CorrectionNumbers::Warp)
{
    // To read them from saved states
    qRegisterMetaType<GridSize>();
    qRegisterMetaType<EditMode>();
    qRegisterMetaType<KeystoningOverlay::Mode>();
    connect(&m_applicationTimer, &QTimer::timeout, this, [this] { sendToCE(true); });
}

QString CWarpCorrection::identifier() const
{
    return CorrectionIds::Warp;
}

void CWarpCorrection::doInitialize()
{
    QGraphicsItemGroup *group = host()->sceneItemGroup(identifier());
    if (!CHECK("CWarpCorrection::doInitialize", group && host()->processEngine()))
        return;
    m_grid = new CWarpGrid(*host()->processEngine(), group);
    m_grid->setColor(gridColor());
    m_perspective = new WarpPerspectiveTool(m_grid);
    m_perspective->setColor(gridColor());
    connect(m_perspective, &WarpPerspectiveTool::stepMade, this,
            qOverload<const char *>(&CWarpCorrection::pushStep));
    connectGrid();
    connect(host()->processEngine(), &IProcessEngine::transformOutParamsChanged, this,
            &CWarpCorrection::onTransformOutputParamsChanged);
    if (auto *scene = qobject_cast<CBaseGraphicsScene *>(group->scene()))
        connect(scene, &CBaseGraphicsScene::hovered, m_grid, &CWarpGrid::onHovered);
}

void CWarpCorrection::connectGrid()
{
    connect(m_grid, &CWarpGrid::editModeChanged, this, &CWarpCorrection::onEditModeChanged);
    // Not restarted with each move, so that the picture follows the hand
    connect(m_grid, &CWarpGrid::pointsMoved, this, [this] {
        if (!m_applicationTimer.isActive())
            m_applicationTimer.start();
    });
    connect(m_grid, &CWarpGrid::createUndoCommand, this, [this](EditMode mode) {
        pushStep(new ReshapeMoveUndoCommand(stepTextOf(mode), mode, false));
    });
    const auto resetSliders = [this] {
        if (m_toolPane)
            m_toolPane->anamorphosisOptions()->setStrength({});
    };
    connect(m_grid, &CWarpGrid::pointsReset, this, [this, resetSliders] {
        resetSliders();
        pushStep("Warp grid point reset");
    });
    connect(m_grid, &CWarpGrid::selectionChanged, this, [this, resetSliders] {
        m_grid->startNextChange();
        resetSliders();
    });
    connect(m_grid, &CWarpGrid::errorCalculatingPositions, this,
            [this] { showWarning(tr("Image can not be processed with current parameters")); });
}

// ---- Opening and closing the tool

void CWarpCorrection::setModuleEnabled(bool enabled, bool byUser)
{
    if (enabled == isModuleEnabled())
        return;
    storeModuleEnabled(enabled);
    sendToCE();
    // There is nothing to switch on yet: the user wants the tool.
    if (enabled && byUser && !appliedSize().isValid())
        openTool(kUsualSize);
}

void CWarpCorrection::openTool(GridSize size)
{
    m_preset = size;
    host()->makeAction(identifier(), UserAction::SpecificCorrectionActivated, {});
}

void CWarpCorrection::activateCorrection(const QString &)
{
    if (!m_grid)
        return;
    if (!m_preset.isValid())
        m_preset = m_grid->lattice().size().isValid() ? m_grid->lattice().size() : kUsualSize;
    m_grid->setSize(m_preset);
    m_grid->updatePositions();
    m_grid->onHovered(true);
    sendToCE();
    updateItems();
    placeOptions();
}

void CWarpCorrection::apply(bool *)
{
    closeTool();
    sendToCE();
}

void CWarpCorrection::closeTool()
{
    m_preset = {};
    if (m_grid) {
        m_grid->setEditMode(EditMode::ModeMove);
        m_grid->commit();
    }
    updateItems();
}

void CWarpCorrection::updateItems()
{
    if (!m_grid)
        return;
    const bool isOpen = isToolOpen();
    host()->sceneItemGroup(identifier())->setVisible(isOpen);
    if (auto *scene = qobject_cast<CBaseGraphicsScene *>(m_grid->scene()))
        scene->selection()->setEnabled(
            isOpen && !AbstractWarpGridOptionsWidget::isPerspective(m_grid->editMode()));
    if (m_settings) {
        m_settings->setPreset(m_preset);
        m_settings->setAppliedPreset(appliedSize());
    }
    updateToolIcon();
}

GridSize CWarpCorrection::appliedSize() const
{
    return m_grid && !m_grid->lattice().isEven() ? m_grid->lattice().size() : GridSize();
}

bool CWarpCorrection::confirmDensity(GridSize size) const
{
    const GridSize applied = appliedSize();
    if (!applied.isValid() || !size.isValid() || size == applied || size.doubles(applied) ||
        applied.doubles(size))
        return true;
    const QString question = tr("Modifying the grid density will reset all points to their "
                                "initial state.<br />Do You want to proceed?");
    return CMessageBox::okCancelRememberMessage(QApplication::activeWindow(), question) ==
           QMessageBox::Ok;
}

void CWarpCorrection::onWarpGridStateChangedByUI(GridSize size)
{
    const bool wasLinked = std::exchange(m_linked, m_settings->isLinked());
    if (size == m_preset) {
        if (wasLinked != m_linked)
            pushStep("Link/unlink toggled");
        return;
    }
    if (!host()->processEngine()->isPictureLoaded() || !confirmDensity(size)) {
        m_settings->setPreset(m_preset);
        m_linked = m_settings->isLinked();
        return;
    }
    if (size.isValid()) {
        openTool(size);
        m_linked = m_settings->isLinked();
        pushStep("GridWarping activated");
    } else {
        host()->makeAction(identifier(), UserAction::CorrectionApplyed, {});
        pushStep("GridWarping canceled");
    }
}

// ---- Back to neutral

void CWarpCorrection::resetCurrentCorrection()
{
    if (!m_grid)
        return;
    m_grid->resetPoints();
    m_perspective->removeLines();
    showOpenChange();
    sendToCE();
    updateItems();
}

void CWarpCorrection::resetModule(bool all)
{
    if (all && m_grid) {
        m_grid->clear();
        closeTool();
    }
    resetCurrentCorrection();
}

void CWarpCorrection::resetForNewImage()
{
    CBaseCorrectionModule::resetForNewImage();
    m_applicationTimer.stop();
    m_linked = false;
    if (m_grid)
        m_grid->clear();
    closeTool();
}

// ---- Modes and options

void CWarpCorrection::onEditModeChanged(EditMode mode)
{
    updateItems();
    if (!m_toolPane)
        return;
    m_toolPane->setMode(mode);
    m_toolPane->anamorphosisOptions()->setStrength({});
    m_grid->setOptions(m_toolPane->currentOptions()->options());
}

void CWarpCorrection::onOptionsChanged()
{
    m_grid->setOptions(m_toolPane->currentOptions()->options());
}

// The controls show the lattice's open change, so that the user can go on with it.
void CWarpCorrection::showOpenChange()
{
    if (!m_toolPane || !m_grid)
        return;
    const std::optional<Warp::Change> &open = m_grid->lattice().openChange();
    if (open)
        m_toolPane->currentOptions()->setOptions(m_grid->lattice().openOptions());
    const auto *change = open ? std::get_if<Warp::AnamorphosisChange>(&*open) : nullptr;
    WarpAnamorphosisOptions::Strength strength;
    if (change)
        strength = {change->horizontal, change->vertical, change->diagonal};
    if (host()->processEngine()->currentImageOrientation().isTransposed())
        std::swap(strength.horizontal, strength.vertical);
    m_toolPane->anamorphosisOptions()->setStrength(strength);
    showWarning({});
}

// Away from the points
void CWarpCorrection::placeOptions()
{
    if (m_toolPane)
        m_toolPane->currentOptions()->updatePosition();
}

void CWarpCorrection::showWarning(const QString &text)
{
    if (m_toolPane)
        m_toolPane->currentOptions()->setWarning(text);
}

// ---- The engine

void CWarpCorrection::sendToCE(bool isDragging)
{
    m_applicationTimer.stop();
    if (!m_grid)
        return;
    IProcessEngine *engine = host()->processEngine();
    if (isModuleEnabled() && appliedSize().isValid()) {
        const Juv::Dictionary parameters = parametersOf(m_grid->lattice());
        if (isDragging)
            engine->addCEDictionaryParametersFast(parameters);
        else
            engine->addCEDictionaryParameters(parameters);
    } else if (engine->getCEParameter(CeKeys::GridWarpingActive).AsBool()) {
        // As before the first bend: a cancelled drag leaves no change.
        engine->removeCEProperty(CeKeys::GridWarpingActive);
        engine->removeCEProperty(CeKeys::GridWarpingGrids);
        engine->processLoResResultImage(true); // at once
    }
}

void CWarpCorrection::pushStep(CUndoCommand *command)
{
    sendToCE();
    if (m_settings)
        m_settings->setAppliedPreset(appliedSize());
    CUndoController::instance().pushUndoCommand(command);
}

void CWarpCorrection::pushStep(const char *text)
{
    pushStep(new CUndoCommand(text));
}

void CWarpCorrection::onTransformOutputParamsChanged()
{
    if (!isToolOpen() || !m_grid)
        return;
    m_perspective->followPicture();
    m_grid->updatePositions();
}

// ---- State

QByteArray CWarpCorrection::serialize() const
{
    QVariantMap state{{kEnabled, QByteArray(1, char(isModuleEnabled()))},
                      {"afterSceneItemVisibility", isToolOpen()},
                      {"preset", QVariant::fromValue(m_preset)},
                      {"linked", m_linked}};
    if (m_grid) {
        state["warpGrid"] = m_grid->serialize();
        state["warpEditMode"] = QVariant::fromValue(m_grid->editMode());
        state.insert(m_perspective->serialize());
    }
    if (m_settings)
        state["warpSettings"] = m_settings->serialize();
    return writeStates(state);
}

void CWarpCorrection::deserialize(const QByteArray &bytes, bool, const QString &)
{
    const QVariantMap state = readStates(bytes);
    if (state.isEmpty() || !m_grid)
        return;
    const CUndoController::CommandCreatingLock lock;
    storeModuleEnabled(state[kEnabled].toByteArray().startsWith('\1'));
    m_preset = state["preset"].value<GridSize>();
    m_linked = state["linked"].toBool();
    if (m_settings)
        m_settings->deserialize(state["warpSettings"].toMap());
    m_grid->setEditMode(state["warpEditMode"].value<EditMode>());
    m_grid->deserialize(state["warpGrid"].toMap());
    showOpenChange();
    m_perspective->deserialize(state);
    sendToCE();
    updateItems();
}

// ---- Widgets

CBaseCorrectionSettings *CWarpCorrection::createSettingsWidget(QWidget *parent)
{
    m_settings = new CWarpSettings(*this, parent);
    connect(m_settings, &CWarpSettings::warpGridStateChanged, this,
            &CWarpCorrection::onWarpGridStateChangedByUI);
    return m_settings;
}

CBaseCorrectionToolPane *CWarpCorrection::createToolPaneWidget(QWidget *parent)
{
    if (!m_grid)
        return nullptr;
    disconnectToolPane();
    m_toolPane = new CWarpToolPane(parent, host(), identifier());
    m_toolPane->setGridColor(gridColor());
    m_toolPane->setMode(m_grid->editMode());
    showOpenChange();
    connectToolPane();
    if (!m_grid->lattice().openChange())
        onOptionsChanged(); // the grid still has those of the pane before
    updateToolIcon();
    return m_toolPane;
}

// A pane that was closed lives on while a dialog is open, and voice control may still move its
// sliders. By then the next one may have come and gone.
void CWarpCorrection::disconnectToolPane()
{
    if (!m_toolPane)
        return;
    m_toolPane->disconnect(this);
    for (const AbstractWarpGridOptionsWidget *options : m_toolPane->allOptions())
        options->disconnect(this);
}

void CWarpCorrection::connectToolPane()
{
    connect(m_toolPane, &CWarpToolPane::hovered, m_grid, &CWarpGrid::onHovered);
    connect(m_toolPane, &CBaseCorrectionToolPane::onColorChanged, this,
            [this](const QColor &color) {
                CSettings().setValue(kColor, color.name());
                m_toolPane->setGridColor(color);
                m_grid->setColor(color);
                m_perspective->setColor(color);
            });
    connect(m_toolPane, &CWarpToolPane::modeChosen, this, [this](EditMode mode) {
        m_grid->setEditMode(mode);
        // Undoing the next step stays in this mode.
        CUndoController::instance().onUpdateLastCommand();
    });

    // Queued, as the views take the zoom over at the same signal
    connect(
        &CZoomController::instance(), &CZoomController::zoomChanged, m_toolPane,
        [this] { placeOptions(); }, Qt::QueuedConnection);
    for (AbstractWarpGridOptionsWidget *options : m_toolPane->allOptions())
        connectOptions(*options);
    const WarpAnamorphosisOptions *anamorphosis = m_toolPane->anamorphosisOptions();
    connect(anamorphosis, &WarpAnamorphosisOptions::strengthChanged, this, [this] {
        const auto strength = m_toolPane->anamorphosisOptions()->strength();
        m_grid->applyAnamorphosis(strength.horizontal, strength.vertical, strength.diagonal);
    });
    connect(anamorphosis, &WarpAnamorphosisOptions::strengthChosen, this, [this] {
        pushStep(new ReshapeSliderUndoCommand("Warp reshape changed", m_grid->editMode()));
    });
    m_perspective->setOptions(m_toolPane->perspectiveOptions());
}

void CWarpCorrection::connectOptions(AbstractWarpGridOptionsWidget &options)
{
    using Options = AbstractWarpGridOptionsWidget;
    options.setSurroundings(
        [this] { return m_grid ? m_grid->surroundings() : FloatingWidget::Surroundings(); });
    connect(&options, &Options::propagationValueChanged, this, &CWarpCorrection::onOptionsChanged);
    connect(&options, &Options::propagationValueChosen, this, [this] {
        const EditMode mode = m_grid->editMode();
        if (m_grid->lattice().openChange())
            pushStep(new ReshapeMoveUndoCommand(stepTextOf(mode), mode, true));
    });
    connect(&options, &Options::stickyBordersChanged, this, [this] {
        onOptionsChanged();
        if (m_grid->lattice().openChange())
            pushStep(new ReshapeSliderUndoCommand("Sticky borders changed", m_grid->editMode()));
    });
}

void CWarpCorrection::updateToolIcon()
{
    if (m_toolPane)
        m_toolPane->setGridSizeIcon(m_preset);
}

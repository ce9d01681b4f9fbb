#include "picturepage.h"

#include "corrections/correctionmodulehostinterface.h"
#include "editor/basegraphicsscene.h"
#include "editor/handtool.h"
#include "editor/popuplabel.h"
#include "editor/rulertool.h"
#include "editor/undocontroller.h"
#include "editor/viewsettings.h"
#include "editor/zoomcontroller.h"
#include "kit/sizestrings.h"
#include "processing/iprocessengine.h"
#include "sceneswitcher.h"
#include "ui_picturepage.h"

#include <QToolButton>

using namespace JUV_NAMESPACE;

PicturePage::PicturePage(IProcessEngine &engine, const ICorrectionModuleHost &corrections,
                         IMainWindowInterface *owner, const Commands &commands)
    : m_ui(std::make_unique<Ui::PicturePage>()),
      m_engine(engine),
      m_commands(commands),
      m_beforeScene(new CBaseGraphicsScene(true, &engine, this)),
      m_afterScene(new CBaseGraphicsScene(false, &engine, this)),
      m_ruler(new CRulerTool(this, commands.showGuides, commands.clearGuides, commands.editGuides)),
      m_zoomLabel(new CZoomLevelLabel(this, this))
{
    m_ui->setupUi(this);
    m_mainView = m_ui->graphicsViewSingle;
    m_afterScene->addItem(m_ruler);
    connectViews(corrections, owner);
    connectSceneSizes();

    CZoomController &zoom = CZoomController::instance();
    connect(m_commands.fit, &QAction::triggered, &zoom, &CZoomController::onFit);
    connect(m_commands.fullSize, &QAction::triggered, &zoom, &CZoomController::onZoomDefault);
    connect(&zoom, &CZoomController::zoomChanged, this, [this](double percent, bool byUser) {
        emit scaleChanged();
        if (byUser && m_engine.isPictureLoaded())
            m_zoomLabel->showZoom(int(percent));
    });
    connect(m_commands.sideBySide, &QAction::toggled, this, [this](bool on) {
        if (m_switching)
            return;
        showPicture();
        CUndoController::instance().createUndoCommand(on ? "Switch to Double view"
                                                         : "Switch to Single view");
    });
    connect(m_commands.showGrid, &QAction::toggled, this, &PicturePage::retranslate);
    connectComparing();
    reloadSettings();
    retranslate();
}

PicturePage::~PicturePage()
{
    // While the receivers of their last signals still exist.
    delete m_beforeScene;
    delete m_afterScene;
}

QList<CBaseGraphicsView *> PicturePage::views() const
{
    return {m_ui->graphicsViewSingle, m_ui->graphicsViewDAfter, m_ui->graphicsViewDBefore};
}

QList<IViewInterface *> PicturePage::imageViews() const
{
    const QList<CBaseGraphicsView *> all = views();
    return {all.begin(), all.end()};
}

bool PicturePage::isSideBySide() const
{
    return m_commands.sideBySide->isChecked();
}

void PicturePage::connectViews(const ICorrectionModuleHost &corrections,
                               IMainWindowInterface *owner)
{
    const Ui::PicturePage &ui = *m_ui;
    CZoomController &zoom = CZoomController::instance();
    for (CBaseGraphicsView *view : views()) {
        view->setUp(&m_engine, owner);
        CHandTool::instance().setView(view);
        connect(m_commands.showGrid, &QAction::toggled, view, &CBaseGraphicsView::showGridOverlay);
    }
    zoom.registerView(ui.graphicsViewSingle, ViewKind::Main);
    zoom.registerView(ui.graphicsViewDBefore, ViewKind::Main);
    zoom.registerView(ui.graphicsViewDAfter, ViewKind::Follower);

    ui.graphicsViewDBefore->setCaptionVisible(true);
    ui.graphicsViewDAfter->setCaptionVisible(true);
    ui.graphicsViewDBefore->attachScene(m_beforeScene);
    for (CBeforeAfterView *view : {ui.graphicsViewSingle, ui.graphicsViewDAfter}) {
        view->attachScene(m_afterScene);
        view->setUpSwitching(m_beforeScene,
                             [&corrections] { return corrections.isCorrectionToolActive(); });
        connect(view, &CBeforeAfterView::switchedToOtherScene, this,
                [this] { onSceneSwitched(true); });
        connect(view, &CBeforeAfterView::switchedToThisScene, this,
                [this] { onSceneSwitched(false); });
    }
}

void PicturePage::connectSceneSizes()
{
    connect(&m_engine, &IProcessEngine::initialImageSizeChanged, this, [this](QSize size) {
        m_initialSize = size;
        updateImageSizeLabels();
    });
    connect(m_afterScene, &QGraphicsScene::sceneRectChanged, this, [this](const QRectF &rect) {
        if (m_engine.isPictureLoaded())
            m_ruler->setSceneRect(rect);
        updateImageSizeLabels();
    });
}

void PicturePage::connectComparing()
{
    QAction *compare = m_commands.compare;
    const QToolButton *button = m_commands.compareButton;
    auto *switcher = new CBeforeVsAfterSceneSwitcher(
        compare->shortcut(), [this] { return m_mainView; }, this);
    using Switcher = CBeforeVsAfterSceneSwitcher;
    connect(button, &QToolButton::pressed, switcher, &Switcher::switchFromAfterToBefore);
    connect(button, &QToolButton::released, switcher, &Switcher::switchFromBeforeToAfter);
    connect(compare, &QAction::toggled, switcher, &Switcher::switchScene);
    connect(switcher, &Switcher::sceneChanged, compare, &QAction::setChecked);
}

void PicturePage::resetForNewImage()
{
    m_initialSize = {};
    m_showingBefore = false;
    m_ruler->clearGuides();
    m_commands.editGuides->setChecked(false);
    for (CBaseGraphicsView *view : views())
        view->resetBeforeOpen();
    m_beforeScene->resetForNewImage();
    m_afterScene->resetForNewImage();
    CZoomController::instance().onFit();
    updateImageSizeLabels();
}

void PicturePage::setSideBySide(bool on)
{
    m_switching = true;
    m_commands.sideBySide->setChecked(on);
    m_switching = false;
    showPicture();
}

void PicturePage::showPicture()
{
    const Ui::PicturePage &ui = *m_ui;
    const bool on = isSideBySide();
    m_mainView = on ? ui.graphicsViewDAfter : ui.graphicsViewSingle;
    setCurrentWidget(on ? ui.pageBeforeAfter : ui.pageSingleView);
    m_ruler->setSplitView(on);
    if (on)
        ui.graphicsViewDBefore->updateHiResRegion(true);
    m_mainView->updateHiResRegion(true);
    emit scaleChanged();
}

bool PicturePage::isUnderMouse() const
{
    return std::ranges::any_of(views(), &QWidget::underMouse);
}

void PicturePage::retranslate()
{
    QAction *grid = m_commands.showGrid;
    grid->setText(grid->isChecked() ? tr("Hide Grid overlay") : tr("Show Grid overlay"));
    grid->setToolTip(grid->text());
    m_ruler->retranslate();
}

void PicturePage::onSceneSwitched(bool toBefore)
{
    m_showingBefore = toBefore;
    updateImageSizeLabels();
}

void PicturePage::updateImageSizeLabels()
{
    const Ui::PicturePage &ui = *m_ui;
    const QSize afterSize = m_afterScene->sceneRect().toRect().size();
    QString before, after;
    if (!m_initialSize.isEmpty() && !afterSize.isEmpty()) {
        before = sizeToString(m_initialSize);
        after = m_showingBefore ? before : sizeToString(afterSize);
    }
    ui.labelDBeforeSize->setText(before);
    ui.labelDAfterSize->setText(after);
    ui.labelSingleSize->setText(after);
}

void PicturePage::reloadSettings()
{
    const Ui::PicturePage &ui = *m_ui;
    for (QWidget *strip : {ui.widgetSingleSize, ui.widgetDBeforeSize, ui.widgetDAfterSize})
        strip->setVisible(ViewSettings::isImageSizeShown());
    for (CBaseGraphicsView *view : views())
        view->reloadGridOverlayParams();
    updateImageSizeLabels();
}

#include "pictureviews.h"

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
#include "ui_mainwindow.h"
#include "utils/settings.h"

using namespace JUV_NAMESPACE;

PictureViews::PictureViews(const WindowContext &context, IMainWindowInterface *owner)
    : QObject(&context.window),
      m_context(context),
      m_beforeScene(new CBaseGraphicsScene(true, &context.engine, this)),
      m_afterScene(new CBaseGraphicsScene(false, &context.engine, this)),
      m_mainView(context.ui.graphicsViewSingle),
      m_ruler(new CRulerTool(this, context.ui.actionGuideVisibility, context.ui.actionClear_Guides,
                             context.ui.actionGuideEdit)),
      m_zoomLabel(new CZoomLevelLabel(context.ui.stackedWidget, context.ui.stackedWidget))
{
    m_afterScene->addItem(m_ruler);
    connectViews(owner);
    connectSceneSizes();

    const Ui::MainWindow &ui = m_context.ui;
    CZoomController &zoom = CZoomController::instance();
    connect(ui.actionFitToZoom, &QAction::triggered, &zoom, &CZoomController::onFit);
    connect(ui.actionOneByOneZoom, &QAction::triggered, &zoom, &CZoomController::onZoomDefault);
    connect(&zoom, &CZoomController::zoomChanged, this, [this](double percent, bool byUser) {
        emit scaleChanged();
        if (byUser && m_context.engine.isPictureLoaded())
            m_zoomLabel->showZoom(int(percent));
    });
    connect(ui.actionView_Double, &QAction::toggled, this, [this](bool on) {
        if (m_switching)
            return;
        updateSideBySide();
        CUndoController::instance().createUndoCommand(on ? "Switch to Double view"
                                                         : "Switch to Single view");
    });
    connect(ui.actionShowGridOverlay, &QAction::toggled, this, &PictureViews::retranslate);
    connectComparing();
    ui.toolBar->addWideButton(ui.actionView_Double, ui.actionFitToZoom);
    reloadSettings();
    retranslate();
}

PictureViews::~PictureViews() = default;

QList<IViewInterface *> PictureViews::imageViews() const
{
    const Ui::MainWindow &ui = m_context.ui;
    return {ui.graphicsViewSingle, ui.graphicsViewDAfter, ui.graphicsViewDBefore};
}

bool PictureViews::isSideBySide() const
{
    return m_context.ui.actionView_Double->isChecked();
}

void PictureViews::connectViews(IMainWindowInterface *owner)
{
    const Ui::MainWindow &ui = m_context.ui;
    CZoomController &zoom = CZoomController::instance();
    CHandTool &hand = CHandTool::instance();
    zoom.initialize(&m_context.engine, &m_context.window);
    hand.initialize(&m_context.engine);

    for (CBaseGraphicsView *view :
         {static_cast<CBaseGraphicsView *>(ui.graphicsViewSingle), ui.graphicsViewDBefore,
          static_cast<CBaseGraphicsView *>(ui.graphicsViewDAfter)}) {
        view->setUp(&m_context.engine, owner);
        hand.setView(view);
        connect(ui.actionShowGridOverlay, &QAction::toggled, view,
                &CBaseGraphicsView::showGridOverlay);
    }
    zoom.registerView(ui.graphicsViewSingle, ViewKind::Main);
    zoom.registerView(ui.graphicsViewDBefore, ViewKind::Main);
    zoom.registerView(ui.graphicsViewDAfter, ViewKind::Follower);

    ui.graphicsViewDBefore->setBeforeView(true);
    ui.graphicsViewDBefore->setCaptionVisible(true);
    ui.graphicsViewDAfter->setCaptionVisible(true);
    ui.graphicsViewDBefore->attachScene(m_beforeScene);
    for (CBeforeAfterView *view : {ui.graphicsViewSingle, ui.graphicsViewDAfter}) {
        view->attachScene(m_afterScene);
        view->setUpSwitching(m_beforeScene,
                             [this] { return m_context.corrections.isCorrectionToolActive(); });
        connect(view, &CBeforeAfterView::switchedToOtherScene, this,
                [this] { onSceneSwitched(true); });
        connect(view, &CBeforeAfterView::switchedToThisScene, this,
                [this] { onSceneSwitched(false); });
    }
}

void PictureViews::connectSceneSizes()
{
    connect(&m_context.engine, &IProcessEngine::initialImageSizeChanged, this, [this](QSize size) {
        m_initialSize = size;
        updateImageSizeLabels();
    });
    connect(m_afterScene, &QGraphicsScene::sceneRectChanged, this, [this](const QRectF &rect) {
        if (m_context.engine.isPictureLoaded())
            m_ruler->setSceneRect(rect);
        updateImageSizeLabels();
    });
}

void PictureViews::connectComparing()
{
    QAction *compare = m_context.ui.actionCompareBeforeVsAfter;
    const auto *button =
        qobject_cast<QToolButton *>(m_context.ui.toolBar->widgetForAction(compare));
    auto *switcher = new CBeforeVsAfterSceneSwitcher(
        compare->shortcut(), [this] { return m_mainView; }, this);
    using Switcher = CBeforeVsAfterSceneSwitcher;
    connect(button, &QToolButton::pressed, switcher, &Switcher::switchFromAfterToBefore);
    connect(button, &QToolButton::released, switcher, &Switcher::switchFromBeforeToAfter);
    connect(compare, &QAction::toggled, switcher, &Switcher::switchScene);
    connect(switcher, &Switcher::sceneChanged, compare, &QAction::setChecked);
}

void PictureViews::resetForNewImage()
{
    m_initialSize = {};
    m_showingBefore = false;
    m_ruler->clearGuides();
    m_context.ui.actionGuideEdit->setChecked(false);
    for (IViewInterface *view : imageViews())
        static_cast<CBaseGraphicsView *>(view)->resetBeforeOpen();
    m_beforeScene->resetForNewImage();
    m_afterScene->resetForNewImage();
    CZoomController::instance().onFit();
    updateImageSizeLabels();
}

void PictureViews::showPicture()
{
    updateSideBySide();
}

void PictureViews::setSideBySide(bool on)
{
    m_switching = true;
    m_context.ui.actionView_Double->setChecked(on);
    m_switching = false;
    updateSideBySide();
}

void PictureViews::updateSideBySide()
{
    const Ui::MainWindow &ui = m_context.ui;
    const bool on = isSideBySide();
    m_mainView = on ? ui.graphicsViewDAfter : ui.graphicsViewSingle;
    ui.stackedWidget->setCurrentWidget(on ? ui.pageBeforeAfter : ui.pageSingleView);
    m_ruler->setSplitView(on);
    if (on)
        ui.graphicsViewDBefore->updateHiResRegion(true);
    m_mainView->updateHiResRegion(true);
    emit scaleChanged();
}

bool PictureViews::isUnderMouse() const
{
    const QList<IViewInterface *> views = imageViews();
    return std::any_of(views.begin(), views.end(),
                       [](const IViewInterface *view) { return view->underMouse(); });
}

void PictureViews::retranslate()
{
    QAction *grid = m_context.ui.actionShowGridOverlay;
    grid->setText(grid->isChecked() ? tr("Hide Grid overlay") : tr("Show Grid overlay"));
    grid->setToolTip(grid->text());
    m_ruler->retranslate();
}

void PictureViews::onSceneSwitched(bool toBefore)
{
    m_showingBefore = toBefore;
    updateImageSizeLabels();
}

void PictureViews::updateImageSizeLabels()
{
    const Ui::MainWindow &ui = m_context.ui;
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

void PictureViews::reloadSettings()
{
    const Ui::MainWindow &ui = m_context.ui;
    const bool showSize = CSettings().value(SettingsKeys::ShowImageSize, true).toBool();
    for (QWidget *strip : {ui.widgetSingleSize, ui.widgetDBeforeSize, ui.widgetDAfterSize})
        strip->setVisible(showSize);
    for (IViewInterface *view : imageViews())
        static_cast<CBaseGraphicsView *>(view)->reloadGridOverlayParams();
    updateImageSizeLabels();
}

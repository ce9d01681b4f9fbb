#include "viewerwindow.h"

#include "bridge/imageformats.h"
#include "bridge/juvimagewrapper.h"
#include "editor/basegraphicsscene.h"
#include "editor/beforeafterview.h"
#include "editor/handtool.h"
#include "editor/popuplabel.h"
#include "editor/rulertool.h"
#include "editor/rulertoolbar.h"
#include "editor/zoomcontroller.h"
#include "kit/messagebox.h"
#include "loupemark.h"
#include "processing/iprocessengine.h"
#include "utils/productname.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QScreen>
#include <QToolBar>

namespace {

QAction *addSwitch(QToolBar *bar, const QString &text)
{
    QAction *action = bar->addAction(text);
    action->setCheckable(true);
    return action;
}

} // namespace

ViewerWindow::ViewerWindow(IProcessEngine &engine)
    : m_engine(engine),
      m_initialScene(new CBaseGraphicsScene(true, &engine, this)),
      m_resultScene(new CBaseGraphicsScene(false, &engine, this)),
      m_beforeView(new CBaseGraphicsView),
      m_afterView(new CBeforeAfterView)
{
    setWindowTitle(kProductName);
    resize(QSize(1280, 800).boundedTo(screen()->availableSize()));
    createViews();
    createToolBar();
}

ViewerWindow::~ViewerWindow() = default;

QList<IViewInterface *> ViewerWindow::imageViews() const
{
    return {m_beforeView, m_afterView};
}

void ViewerWindow::createViews()
{
    auto *area = new QWidget;
    auto *row = new QHBoxLayout(area);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(2);
    setCentralWidget(area);
    CZoomController &zoom = CZoomController::instance();
    CHandTool &hand = CHandTool::instance();
    zoom.initialize(&m_engine, this);
    hand.initialize(&m_engine);
    for (CBaseGraphicsView *view : {m_beforeView, static_cast<CBaseGraphicsView *>(m_afterView)}) {
        row->addWidget(view, 1);
        view->setUp(&m_engine, this);
        view->setBackgroundBrush(QColor(38, 38, 38));
        zoom.registerView(view, CZoomController::MainView);
        hand.setView(view);
    }
    hand.setBlocked(false);
    m_beforeView->hide();
    m_beforeView->attachScene(m_initialScene);
    m_afterView->attachScene(m_resultScene);
    m_afterView->setUpSwitching(m_initialScene);

    auto *zoomLabel = new CZoomLevelLabel(area, area);
    connect(&zoom, &CZoomController::zoomChanged, zoomLabel,
            [zoomLabel](double percent, bool byUser) {
                if (byUser)
                    zoomLabel->showZoom(qRound(percent));
            });
}

void ViewerWindow::createToolBar()
{
    QToolBar *bar = addToolBar(tr("Tools"));
    bar->setMovable(false);
    CZoomController &zoom = CZoomController::instance();
    connect(bar->addAction(tr("Fit")), &QAction::triggered, &zoom, &CZoomController::onFit);
    connect(bar->addAction("100 %"), &QAction::triggered, &zoom, &CZoomController::onZoomDefault);
    connect(addSwitch(bar, tr("Side by side")), &QAction::toggled, this,
            &ViewerWindow::setSplitView);
    connect(addSwitch(bar, tr("Grid")), &QAction::toggled, m_afterView,
            &CBaseGraphicsView::showGridOverlay);
    bar->addSeparator();
    m_loupeAction = addSwitch(bar, tr("Loupe"));
    connect(m_loupeAction, &QAction::toggled, this, &ViewerWindow::showLoupeMark);
    createRuler(bar);
    for (const QAction *tool : {m_loupeAction, m_rulerAction})
        connect(tool, &QAction::toggled, this, &ViewerWindow::updateHandTool);
    updateHandTool();
}

void ViewerWindow::createRuler(QToolBar *bar)
{
    m_rulerAction = addSwitch(bar, tr("Guides"));
    QAction *show = addSwitch(bar, tr("Hide guides"));
    m_ruler = new CRulerTool(this, show, bar->addAction(tr("Clear guides")), m_rulerAction);
    m_resultScene->addItem(m_ruler);
    connect(m_resultScene, &QGraphicsScene::sceneRectChanged, m_ruler, &CRulerTool::setSceneRect);
    connect(m_ruler->applyAction(), &QAction::triggered, this,
            [this] { m_rulerAction->setChecked(false); });

    auto *rulerBar = new QToolBar(tr("Guides"));
    rulerBar->setMovable(false);
    rulerBar->addWidget(new RulerToolbar(m_ruler));
    rulerBar->hide();
    addToolBar(Qt::BottomToolBarArea, rulerBar);
    connect(m_rulerAction, &QAction::toggled, rulerBar, &QWidget::setVisible);
}

void ViewerWindow::setSplitView(bool split)
{
    m_rulerAction->setChecked(false);
    m_ruler->setSplitView(split);
    m_beforeView->setVisible(split);
    m_beforeView->setCaptionVisible(split);
    m_afterView->setCaptionVisible(split);
}

void ViewerWindow::showLoupeMark(bool show)
{
    for (QGraphicsItem *item : m_resultScene->items()) {
        if (dynamic_cast<LoupeMark *>(item))
            delete item;
    }
    if (show)
        m_resultScene->addItem(
            new LoupeMark(m_resultScene, m_afterView->visibleSceneRect().center()));
}

bool ViewerWindow::isToolOpen() const
{
    return m_loupeAction->isChecked() || m_rulerAction->isChecked();
}

void ViewerWindow::updateHandTool()
{
    if (isToolOpen())
        CHandTool::instance().onFastPreview();
    else
        CHandTool::instance().onHandTool();
}

bool ViewerWindow::openFile(const QString &path)
{
    QString reason;
    using Picture = CJuvImageWrapper;
    const CJuvImageWrapperPtr picture = Picture::createFromFile(
        path, {Picture::LogFailures | Picture::CheckSupport | Picture::AskEngine},
        Picture::LoadKind::Full, CeUtils::fileFormatOf(QFileInfo(path), false), nullptr, &reason);
    if (!picture) {
        CMessageBox::critical(this, reason.isEmpty() ? tr("The picture can't be opened.") : reason);
        return false;
    }
    m_engine.resetBeforeOpen();
    setWindowTitle(QStringLiteral("%1 - %2").arg(QFileInfo(path).fileName(), kProductName));
    return m_engine.openImage(picture, ApplicationMode::Standalone);
}

void ViewerWindow::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Space)
        CHandTool::instance().onSpacebarEvent(event, isToolOpen());
    QMainWindow::keyPressEvent(event);
}

void ViewerWindow::keyReleaseEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Space)
        CHandTool::instance().onSpacebarEvent(event, isToolOpen());
    QMainWindow::keyReleaseEvent(event);
}

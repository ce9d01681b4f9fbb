#include "viewerwindow.h"

#include "bridge/imageformats.h"
#include "bridge/juvimagewrapper.h"
#include "bridge/sharednames.h"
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

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QToolBar>

ViewerWindow::ViewerWindow(IProcessEngine &engine)
    : m_engine(engine),
      m_initialScene(new CBaseGraphicsScene(true, &engine, this)),
      m_resultScene(new CBaseGraphicsScene(false, &engine, this)),
      m_beforeView(new CBaseGraphicsView),
      m_afterView(new CBeforeAfterView)
{
    setWindowTitle(kProductName);
    resize(1280, 800);
    createViews();
    createToolBar();
}

ViewerWindow::~ViewerWindow() = default;

QList<IViewInterface *> ViewerWindow::views() const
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
    m_afterView->setUpSwitching(m_initialScene, nullptr);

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
    const auto addSwitch = [bar](const QString &text) {
        QAction *action = bar->addAction(text);
        action->setCheckable(true);
        return action;
    };
    CZoomController &zoom = CZoomController::instance();
    connect(bar->addAction(tr("Fit")), &QAction::triggered, &zoom, &CZoomController::onFit);
    connect(bar->addAction("100 %"), &QAction::triggered, &zoom, &CZoomController::onZoomDefault);
    connect(addSwitch(tr("Hand")), &QAction::toggled, &CHandTool::instance(), [](bool on) {
        on ? CHandTool::instance().onHandTool() : CHandTool::instance().onFastPreview();
    });
    connect(addSwitch(tr("Side by side")), &QAction::toggled, this, &ViewerWindow::setSplitView);
    connect(addSwitch(tr("Grid")), &QAction::toggled, m_afterView,
            &CBaseGraphicsView::showGridOverlay);
    connect(addSwitch(tr("Loupe")), &QAction::toggled, this, &ViewerWindow::showLoupeMark);
    bar->addSeparator();

    QAction *ruler = addSwitch(tr("Guides"));
    QAction *show = addSwitch(tr("Hide guides"));
    show->setChecked(true);
    m_ruler = new CRulerTool(this, show, bar->addAction(tr("Clear guides")), ruler);
    connect(m_ruler->applyAction(), &QAction::triggered, ruler,
            [ruler] { ruler->setChecked(false); });
    m_resultScene->addItem(m_ruler);
    auto *rulerBar = new QToolBar(tr("Guides"));
    rulerBar->setMovable(false);
    rulerBar->addWidget(new RulerToolbar(m_ruler));
    rulerBar->hide();
    addToolBar(Qt::BottomToolBarArea, rulerBar);
    connect(ruler, &QAction::toggled, rulerBar, &QWidget::setVisible);
    connect(m_resultScene, &QGraphicsScene::sceneRectChanged, this,
            [this](const QRectF &rect) { m_ruler->setSceneRect(rect); });
}

void ViewerWindow::setSplitView(bool split)
{
    m_beforeView->setVisible(split);
    m_beforeView->setCaptionVisible(split);
    m_afterView->setCaptionVisible(split);
    m_ruler->setSplitView(split);
}

void ViewerWindow::showLoupeMark(bool show)
{
    for (QGraphicsItem *item : m_resultScene->items()) {
        if (dynamic_cast<LoupeMark *>(item))
            delete item;
    }
    if (show)
        m_resultScene->addItem(new LoupeMark(m_resultScene));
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
        CHandTool::instance().onSpacebarEvent(event, true);
    QMainWindow::keyPressEvent(event);
}

void ViewerWindow::keyReleaseEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Space)
        CHandTool::instance().onSpacebarEvent(event, true);
    QMainWindow::keyReleaseEvent(event);
}

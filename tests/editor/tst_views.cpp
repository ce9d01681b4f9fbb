#include "bridge/enginekeys.h"
#include "editor/basegraphicsscene.h"
#include "editor/beforeafterview.h"
#include "editor/handtool.h"
#include "editor/loupetarget.h"
#include "editor/mainwindowinterface.h"
#include "editor/positioncontroller.h"
#include "editor/sceneiteminterface.h"
#include "editor/zoomcontroller.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"

#include <QLineEdit>
#include <QRandomGenerator>
#include <QScreen>
#include <QSignalSpy>
#include <QSplitter>
#include <QTest>
#include <QWheelEvent>

namespace {

double distance(QPointF a, QPointF b)
{
    return QLineF(a, b).length();
}

class FakePoint : public CLoupeTarget
{
public:
    bool isInteracting() const override { return true; }
    QRectF boundingRect() const override { return {}; }
    void paint(QPainter *, const QStyleOptionGraphicsItem *, QWidget *) override {}
};

/// Used like a slider.
class FakeControl : public QGraphicsRectItem, public ISceneItemInterface
{
public:
    using QGraphicsRectItem::QGraphicsRectItem;
    bool claimsPointInView() const override { return true; }
};

} // namespace

class TestViews : public QObject, public IMainWindowInterface
{
    Q_OBJECT

public:
    QList<IViewInterface *> imageViews() const override { return {m_before, m_after}; }

private slots:
    void init();
    void cleanup();
    void steps();
    void fullSizeShowsThePixelsOnEachScreen();
    void zoomKeepsThePointUnderTheMouse();
    void wheelAndDoubleClickZoom();
    void otherViewFollowsTheHand();
    void spaceBarHoldsTheHand();
    void shownViewFindsThePlace();
    void onlyAShownViewTakesTheKeyboard();
    void fittedStaysFitted();
    void middleButtonShowsBefore();
    void lookingBeforeKeepsTheZoom();
    void staleRegionIsDropped();
    void loupeGoesWithItsPoint();

private:
    void deliver();

    std::unique_ptr<FakeProcessEngine> m_engine;
    std::unique_ptr<CBaseGraphicsScene> m_initialScene;
    std::unique_ptr<CBaseGraphicsScene> m_resultScene;
    std::unique_ptr<QSplitter> m_window;
    CBaseGraphicsView *m_before = nullptr;
    CBeforeAfterView *m_after = nullptr;
};

void TestViews::init()
{
    m_engine = std::make_unique<FakeProcessEngine>();
    m_engine->changePropertyBool(CeKeys::CropActive, true);
    m_engine->storeCropRect({0.25, 0.2, 0.5, 0.6});
    m_initialScene = std::make_unique<CBaseGraphicsScene>(true, m_engine.get(), nullptr);
    m_resultScene = std::make_unique<CBaseGraphicsScene>(false, m_engine.get(), nullptr);
    m_window = std::make_unique<QSplitter>();
    m_before = new CBaseGraphicsView(m_window.get());
    m_after = new CBeforeAfterView(m_window.get());
    CZoomController::instance().initialize(m_engine.get(), m_window.get());
    CHandTool::instance().initialize(m_engine.get());
    CHandTool::instance().setBlocked(false);
    for (CBaseGraphicsView *view : {m_before, static_cast<CBaseGraphicsView *>(m_after)}) {
        view->setUp(m_engine.get(), this);
        CZoomController::instance().registerView(view, ViewKind::Main);
        CHandTool::instance().setView(view);
    }
    m_before->attachScene(m_initialScene.get());
    m_after->attachScene(m_resultScene.get());
    m_after->setUpSwitching(m_initialScene.get());
    m_window->resize(1000, 500);
    m_window->show();
    deliver();
}

void TestViews::cleanup()
{
    CHandTool::instance().onFastPreview();
    CHandTool::instance().initialize(nullptr);
    m_window.reset();
}

void TestViews::deliver()
{
    const QSize before = m_engine->pictureSize;
    const QSize after = m_engine->getSizeOfProcessedResultImage();
    emit m_engine->initialImageSizeChanged(before);
    emit m_engine->resultImageSizeChanged(after);
    QPixmap pixmap(400, 300);
    pixmap.fill(Qt::gray);
    emit m_engine->loResInitialImageProcessed({pixmap, before});
    emit m_engine->loResResultImageProcessed({pixmap, after});
}

void TestViews::steps()
{
    const QList<double> steps = zoomSteps(3.75, 37.5, 37.5);
    QCOMPARE(steps.first(), 4);
    QCOMPARE(steps.last(), 400);
    const qsizetype fitted = steps.indexOf(37.5);
    QCOMPARE(steps[fitted - 1], 35);
    QCOMPARE(steps[fitted + 1], 40);
}

void TestViews::fullSizeShowsThePixelsOnEachScreen()
{
    const QSize size = m_engine->getSizeOfProcessedResultImage();
    QImage picture(size, QImage::Format_RGB32);
    QRandomGenerator(1).fillRange(reinterpret_cast<quint32 *>(picture.bits()),
                                  picture.sizeInBytes() / 4);
    emit m_engine->hiResResultImageProcessed({QPixmap::fromImage(picture), size}, {{}, size}, true);
    CZoomController::instance().onZoomDefault();
    for (const QScreen *screen : QGuiApplication::screens()) {
        m_window->move(screen->geometry().topLeft());
        const double ratio = screen->devicePixelRatio();
        QCOMPARE(m_after->devicePixelRatioF(), ratio);
        const QRect part(m_after->visibleSceneRect().center().toPoint(), QSize(50, 50));
        const QPointF corner = m_after->viewportTransform().map(QPointF(part.topLeft())) * ratio;
        QImage shown = m_after->viewport()->grab().toImage().convertToFormat(picture.format());
        shown.setDevicePixelRatio(1);
        QCOMPARE(shown.copy({corner.toPoint(), part.size()}), picture.copy(part));
        QCOMPARE(m_engine->displayScale, 1);
    }
}

void TestViews::zoomKeepsThePointUnderTheMouse()
{
    CZoomController::instance().onZoomDefault();
    const QPoint mouse(180, 300);
    const QPointF before = m_after->mapToScene(mouse);
    const QPointF other = CViewCoordinatesConverter::getPoints(*m_engine, *m_after, mouse).before;
    emit m_after->zoomIn(m_after, mouse);
    QCOMPARE(m_after->getCurrentViewZoom(), 120);
    QCOMPARE(m_before->getCurrentViewZoom(), 120);
    QVERIFY(distance(m_after->mapToScene(mouse), before) <= 1);
    QVERIFY(distance(m_before->mapToScene(mouse), other) <= 1);
}

void TestViews::wheelAndDoubleClickZoom()
{
    CZoomController &zoom = CZoomController::instance();
    zoom.onZoomDefault();
    const QPoint mouse(180, 300);
    const auto turnWheel = [&](int notches) {
        QWheelEvent event(mouse, m_after->viewport()->mapToGlobal(mouse), {}, {0, 120 * notches},
                          Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(m_after->viewport(), &event);
    };
    turnWheel(2);
    QCOMPARE(zoom.currentZoom(), 140);
    turnWheel(-3);
    QCOMPARE(zoom.currentZoom(), 90);

    QTest::mouseDClick(m_after->viewport(), Qt::LeftButton, {}, mouse);
    QCOMPARE(zoom.currentZoom(), 90); // only the hand tool does that
    CHandTool::instance().onHandTool();
    QTest::mouseDClick(m_after->viewport(), Qt::LeftButton, {}, mouse);
    QVERIFY(zoom.isFitted());
    QTest::mouseDClick(m_after->viewport(), Qt::LeftButton, {}, mouse);
    QCOMPARE(zoom.currentZoom(), 100);

    // Nor does it on a control, also below a frame.
    FakeControl control(m_after->sceneRect());
    QGraphicsRectItem frame(m_after->sceneRect());
    m_resultScene->addItem(&control);
    m_resultScene->addItem(&frame);
    QTest::mouseDClick(m_after->viewport(), Qt::LeftButton, {}, mouse);
    QCOMPARE(zoom.currentZoom(), 100);
}

void TestViews::otherViewFollowsTheHand()
{
    CZoomController::instance().onZoomDefault();
    CHandTool::instance().onHandTool();
    const QPoint from(300, 250);
    const QPointF grabbed = m_after->mapToScene(from);
    QTest::mousePress(m_after->viewport(), Qt::LeftButton, {}, from);
    const QPoint to(220, 210);
    QMouseEvent move(QEvent::MouseMove, to, m_after->viewport()->mapToGlobal(to), Qt::NoButton,
                     Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(m_after->viewport(), &move);
    QTest::mouseRelease(m_after->viewport(), Qt::LeftButton, {}, to);
    QVERIFY(distance(m_after->mapToScene(to), grabbed) <= 1);

    const QPoint centre = m_after->rect().center();
    const QPointF before = CViewCoordinatesConverter::getPoints(*m_engine, *m_after, centre).before;
    QVERIFY(distance(m_before->mapToScene(m_before->rect().center()), before) <= 2);
}

void TestViews::spaceBarHoldsTheHand()
{
    CHandTool &hand = CHandTool::instance();
    const QKeyEvent press(QEvent::KeyPress, Qt::Key_Space, Qt::NoModifier);
    const QKeyEvent release(QEvent::KeyRelease, Qt::Key_Space, Qt::NoModifier);
    hand.onSpacebarEvent(&press, true);
    hand.onSpacebarEvent(&release, true); // so does a held key repeat itself on some systems
    hand.onSpacebarEvent(&press, true);
    QTest::qWait(60);
    QVERIFY(hand.isOn());
    hand.onSpacebarEvent(&release, true);
    QTRY_VERIFY(!hand.isOn());
}

void TestViews::shownViewFindsThePlace()
{
    m_before->hide();
    CZoomController::instance().onZoomDefault();
    emit m_after->moveCentersToPointOfScene(m_after, {600, 500});
    m_before->show();
    const QPointF shown = m_after->mapToScene(m_after->rect().center());
    QVERIFY(distance(shown, {600, 500}) <= 2);
    const QPointF before =
        CViewCoordinatesConverter::pointsOfScenePoint(*m_engine, *m_after, shown).before;
    QVERIFY(distance(m_before->mapToScene(m_before->rect().center()), before) <= 2);
}

void TestViews::onlyAShownViewTakesTheKeyboard()
{
    QApplication::setActiveWindow(m_window.get());
    m_after->setFocus();
    m_before->hide();
    emit m_initialScene->needFocus();
    m_before->show();
    QCOMPARE(QApplication::focusWidget(), m_after);
    emit m_initialScene->needFocus();
    QCOMPARE(QApplication::focusWidget(), m_before);

    emit m_initialScene->focusNotNeeded(); // the mouse only passed
    QCOMPARE(QApplication::focusWidget(), m_after);
    emit m_initialScene->needFocus();
    QTest::keyClick(m_before, Qt::Key_Right);
    emit m_initialScene->focusNotNeeded();
    QCOMPARE(QApplication::focusWidget(), m_before);

    QLineEdit number(m_window.get());
    number.show();
    number.setFocus();
    emit m_initialScene->needFocus();
    QVERIFY(number.hasFocus());
}

void TestViews::fittedStaysFitted()
{
    CZoomController &zoom = CZoomController::instance();
    m_before->hide();
    zoom.onFit();
    const double small = zoom.currentZoom();
    m_window->resize(1600, 900);
    QVERIFY(zoom.currentZoom() > small);
    QVERIFY(zoom.isFitted());
    zoom.onZoomDefault();
    m_window->resize(1000, 500);
    QCOMPARE(zoom.currentZoom(), 100);
}

void TestViews::middleButtonShowsBefore()
{
    m_before->hide();
    CZoomController::instance().onFit();
    QTest::mousePress(m_after->viewport(), Qt::MiddleButton, {}, {200, 200});
    QCOMPARE(m_after->scene(), m_initialScene.get());
    QVERIFY(m_after->isBeforeView());
    QTest::mouseRelease(m_after->viewport(), Qt::MiddleButton, {}, {200, 200});
    QCOMPARE(m_after->scene(), m_resultScene.get());
    QVERIFY(CZoomController::instance().isFitted());
}

// The picture before fits at the zoom that the user chose for the corrected one.
void TestViews::lookingBeforeKeepsTheZoom()
{
    m_before->hide();
    m_engine->pictureSize = {450, 400};
    m_engine->correction = QTransform::fromScale(4, 4);
    deliver();
    CZoomController &zoom = CZoomController::instance();
    zoom.onFit();
    zoom.onZoomDefault();
    QVERIFY(!zoom.isFitted());
    QTest::mousePress(m_after->viewport(), Qt::MiddleButton, {}, {300, 200});
    QVERIFY(zoom.isFitted());
    QTest::mouseRelease(m_after->viewport(), Qt::MiddleButton, {}, {300, 200});
    QCOMPARE(zoom.currentZoom(), 100);
}

void TestViews::staleRegionIsDropped()
{
    QPixmap pixmap(100, 100);
    pixmap.fill(Qt::red);
    const QSize size = m_engine->getSizeOfProcessedResultImage();
    const auto colorAt = [this](QPointF point) {
        QImage image(1, 1, QImage::Format_RGB32);
        QPainter painter(&image);
        m_resultScene->render(&painter, {0, 0, 1, 1}, QRectF(point, QSizeF(4, 4)));
        return image.pixelColor(0, 0);
    };
    emit m_engine->hiResResultImageProcessed({pixmap, size * 2}, {0, 0, 100, 100}, false);
    QCOMPARE(colorAt({50, 50}), QColor(Qt::gray));
    emit m_engine->hiResResultImageProcessed({pixmap, size}, {0, 0, 100, 100}, false);
    QCOMPARE(colorAt({50, 50}), QColor(Qt::red));
    QCOMPARE(colorAt({150, 50}), QColor(Qt::gray));
    deliver(); // new corrections
    QCOMPARE(colorAt({50, 50}), QColor(Qt::gray));
    QVERIFY(m_engine->requests.endsWith("processHiResImage"));
}

void TestViews::loupeGoesWithItsPoint()
{
    auto *point = new FakePoint;
    m_resultScene->addItem(point);
    point->setPos(500, 400);
    m_resultScene->attachLoupe(point, true);
    QCOMPARE(m_engine->lastLoupeRect.center(), QPointF(500, 400));
    point->setPos(510, 420);
    emit point->positionChanged(point->pos());
    QCOMPARE(m_engine->lastLoupeRect.center(), QPointF(510, 420));
    delete point;
    QVERIFY(!m_resultScene->closeLoupe());
}

TEST_CLASS(TestViews)
#include "tst_views.moc"

#pragma once

#include "corrections/correctionmodulehost.h"
#include "editor/basegraphicsscene.h"
#include "editor/undocontroller.h"
#include "engine/testhouse.h"
#include "processing/opened.h"

#include <QGraphicsView>
#include <QTest>

/// An opened picture with correction modules, in a view that shows all of it.
class OpenCorrections
{
public:
    explicit OpenCorrections(int orientationTag = 1, Juv::Size size = {1200, 800})
        : opened(orientationTag, size),
          scene(false, &opened.engine, nullptr),
          host(&engine, nullptr)
    {
        view.resize(900, 900);
        view.setScene(&scene);
        host.setAfterScene(&scene);
    }
    ~OpenCorrections()
    {
        undo.resetUndoStack();
        undo.unregisterObject(&host);
        undo.unregisterObject(&engine);
        undo.setProcessEngine(nullptr);
    }

    template <typename Module>
    Module *add(std::unique_ptr<Module> module)
    {
        Module *const added = module.get();
        host.addCorrectionModule(std::move(module));
        return added;
    }
    /// Call it when all modules are there.
    void start()
    {
        undo.setProcessEngine(&engine);
        undo.registerObject(&engine);
        undo.registerObject(&host);
        host.resetForNewImage();
        scene.changeSceneSize(engine.getSizeOfProcessedResultImage()); // emitted before it existed
        render();
    }

    /// Returns when a preview of the present corrections is there, and its signals have arrived.
    void render()
    {
        opened.settle();
        engine.processLoResResultImage(true);
        opened.nextResult();
        QSignalSpy(&engine, &IProcessEngine::transformOutParamsChanged).wait(30000);
        opened.settle();
        view.fitInView(scene.sceneRect(), Qt::KeepAspectRatio);
    }
    /// Opens another picture in the place of the first, turned as that was.
    void openPicture(const QImage &picture)
    {
        Juv::PixelData pixels(Juv::SampleType::kUInt8, Juv::SampleLayout::kRgb, picture.width(),
                              picture.height());
        const QImage rgb = picture.convertToFormat(QImage::Format_RGB888);
        for (int y = 0; y < rgb.height(); ++y)
            std::copy_n(rgb.constScanLine(y), 3 * rgb.width(), pixels.Row<uint8_t>(y));
        const QByteArray orientation = TestPictures::readTag(opened.path, "Exif.Image.Orientation");
        Juv::ImageStatus status;
        Juv::SavePixelDataWithExifDeduceFormat(pixels, nullptr, opened.path.toStdString(), {},
                                               &status);
        TestPictures::writeTags(opened.path, {{"Exif.Image.Orientation", orientation.constData()}});
        opened.open();
    }
    void openHouse(const TestCamera &camera)
    {
        const cv::Mat house = photoOfHouse(camera);
        openPicture(
            QImage(house.data, house.cols, house.rows, int(house.step), QImage::Format_Grayscale8));
    }
    void correct(const Juv::Dictionary &parameters)
    {
        engine.addCEDictionaryParametersFast(parameters);
        render();
    }
    void act(const QString &module, UserAction action, const QString &argument = {})
    {
        host.makeAction(module, action, argument);
        render();
    }

    /// Full pixels, as a file would have them.
    QImage saved() { return engine.processOpenedImageForPS().qImageRef().copy(); }

    /// Between points of the scene, with the mouse.
    void drag(QPointF from, QPointF to)
    {
        press(from);
        for (const double part : {0.3, 0.6, 1.0})
            moveTo(from + part * (to - from));
        QTest::mouseRelease(view.viewport(), Qt::LeftButton, {}, view.mapFromScene(to));
    }
    void press(QPointF point)
    {
        QTest::mousePress(view.viewport(), Qt::LeftButton, {}, view.mapFromScene(point));
    }
    /// No release of the mouse will come.
    void openAnotherWindow()
    {
        QEvent event(QEvent::WindowDeactivate);
        QCoreApplication::sendEvent(&view, &event);
        QCoreApplication::processEvents();
    }
    void moveTo(QPointF point)
    {
        const QPoint position = view.mapFromScene(point);
        QMouseEvent move(QEvent::MouseMove, position, view.viewport()->mapToGlobal(position),
                         Qt::NoButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(view.viewport(), &move);
    }

    Opened opened;
    CProcessEngine &engine = opened.engine;
    CBaseGraphicsScene scene;
    QGraphicsView view;
    CCorrectionModuleHost host;
    CUndoController &undo = CUndoController::instance();
};

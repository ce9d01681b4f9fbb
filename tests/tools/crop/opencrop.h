#pragma once

#include "corrections/correctionids.h"
#include "corrections/correctionmodulehost.h"
#include "corrections/plainmodule.h"
#include "editor/basegraphicsscene.h"
#include "editor/undocontroller.h"
#include "processing/opened.h"
#include "tools/crop/cropcorrection.h"
#include "tools/crop/cropgraphicsrect.h"
#include "tools/horizon/horizoncorrection.h"

#include <QGraphicsView>
#include <QTest>

/// A picture with the tools for crop and horizon, connected as the window does it, in a view that
/// shows all of it.
class OpenCrop
{
public:
    explicit OpenCrop(int orientationTag = 1, Juv::Size size = {1200, 800})
        : opened(orientationTag, size),
          scene(false, &opened.engine, nullptr),
          host(&engine, nullptr)
    {
        view.resize(900, 900);
        view.setScene(&scene);
        host.setAfterScene(&scene);
        host.addCorrectionModule(std::make_unique<CCropCorrection>());
        host.addCorrectionModule(std::make_unique<CHorizonCorrection>());
        for (const QString &id :
             {CorrectionIds::Keystoning, CorrectionIds::Warp, CorrectionIds::TiltShift})
            host.addCorrectionModule(std::make_unique<PlainModule>(id));
        crop = static_cast<CCropCorrection *>(host.module(CorrectionIds::Crop));
        horizon = static_cast<CHorizonCorrection *>(host.module(CorrectionIds::Horizon));
        using Crop = CCropCorrection;
        using Horizon = CHorizonCorrection;
        QObject::connect(crop, &Crop::rotationAngleIncremented, horizon,
                         &Horizon::rotationAngleIncremented);
        QObject::connect(crop, &Crop::rotationAngleIncrementConfirmed, horizon,
                         &Horizon::rotationAngleIncrementConfirmed);
        QObject::connect(crop, &Crop::rotationAngleReverted, horizon,
                         &Horizon::rotationAngleReverted);

        undo.setProcessEngine(&engine);
        undo.registerObject(&engine);
        undo.registerObject(&host);
        host.resetForNewImage();
        render();
    }
    ~OpenCrop()
    {
        undo.resetUndoStack();
        undo.unregisterObject(&host);
        undo.unregisterObject(&engine);
        undo.setProcessEngine(nullptr);
    }

    /// Returns when a preview of the present corrections is there, and all have heard of it.
    void render()
    {
        QSignalSpy geometry(&engine, &IProcessEngine::transformOutParamsChanged);
        engine.processLoResResultImage(true);
        geometry.wait(30000);
        opened.settle();
        view.fitInView(scene.sceneRect(), Qt::KeepAspectRatio);
    }
    void correct(const Juv::Dictionary &parameters)
    {
        engine.addCEDictionaryParametersFast(parameters);
        render();
    }
    void act(const QString &action, const QString &argument = {},
             const QString &module = CorrectionIds::Crop)
    {
        host.makeAction(module, action, argument);
        render();
    }
    void openTool() { act(UserActions::SpecificCorrectionActivated, CropActions::ManualCrop); }
    void apply() { act(UserActions::CorrectionApplyed); }

    /// Full pixels, as a file would have them.
    QImage saved() { return engine.processOpenedImageForPS().qImageRef().copy(); }
    QRectF rect() const { return items()->cropRect(); }
    CCropGraphicsRect *items() const
    {
        for (QGraphicsItem *item : scene.items()) {
            if (auto *found = dynamic_cast<CCropGraphicsRect *>(item))
                return found;
        }
        return nullptr;
    }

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
    CCropCorrection *crop;
    CHorizonCorrection *horizon;
    CUndoController &undo = CUndoController::instance();
};

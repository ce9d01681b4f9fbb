#pragma once

#include "corrections/correctionids.h"
#include "corrections/opencorrections.h"
#include "corrections/plainmodule.h"
#include "tools/crop/cropcorrection.h"
#include "tools/crop/cropgraphicsrect.h"
#include "tools/horizon/horizoncorrection.h"

/// A tool that the crop makes way for.
class OtherTool : public PlainModule
{
public:
    OtherTool(const QString &id, bool changesShape) : PlainModule(id), m_changesShape(changesShape)
    {
    }
    bool changesShape() const override { return m_changesShape; }
    bool needsWholePicture() const override { return true; }

private:
    const bool m_changesShape;
};

/// A picture with the tools for crop and horizon, connected as the window does it.
class OpenCrop : public OpenCorrections
{
public:
    explicit OpenCrop(int orientationTag = 1, Juv::Size size = {1200, 800})
        : OpenCorrections(orientationTag, size),
          crop(add(std::make_unique<CCropCorrection>())),
          horizon(add(std::make_unique<CHorizonCorrection>()))
    {
        add(std::make_unique<OtherTool>(CorrectionIds::Keystoning, true));
        for (const QString &id : {CorrectionIds::Warp, CorrectionIds::TiltShift})
            add(std::make_unique<OtherTool>(id, false));
        using Crop = CCropCorrection;
        using Horizon = CHorizonCorrection;
        QObject::connect(crop, &Crop::rotationAngleIncremented, horizon,
                         &Horizon::rotationAngleIncremented);
        QObject::connect(crop, &Crop::rotationAngleIncrementConfirmed, horizon,
                         &Horizon::rotationAngleIncrementConfirmed);
        QObject::connect(crop, &Crop::rotationAngleReverted, horizon,
                         &Horizon::rotationAngleReverted);
        QObject::connect(crop, &Crop::turningCancelled, horizon, &Horizon::turningCancelled);
        start();
    }

    void act(UserAction action, const QString &argument = {},
             const QString &module = CorrectionIds::Crop)
    {
        OpenCorrections::act(module, action, argument);
    }
    void openTool() { act(UserAction::SpecificCorrectionActivated, CropActions::ManualCrop); }
    void apply() { act(UserAction::CorrectionApplyed); }

    QRectF rect() const { return items()->cropRect(); }
    CCropGraphicsRect *items() const
    {
        for (QGraphicsItem *item : scene.items()) {
            if (auto *found = dynamic_cast<CCropGraphicsRect *>(item))
                return found;
        }
        return nullptr;
    }

    CCropCorrection *crop;
    CHorizonCorrection *horizon;
};

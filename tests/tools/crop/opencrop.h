#pragma once

#include "corrections/correctionids.h"
#include "corrections/opencorrections.h"
#include "corrections/plainmodule.h"
#include "tools/crop/cropcorrection.h"
#include "tools/crop/cropgraphicsrect.h"
#include "tools/horizon/horizoncorrection.h"

/// A picture with the tools for crop and horizon, connected as the window does it.
class OpenCrop : public OpenCorrections
{
public:
    explicit OpenCrop(int orientationTag = 1, Juv::Size size = {1200, 800})
        : OpenCorrections(orientationTag, size),
          crop(add(std::make_unique<CCropCorrection>())),
          horizon(add(std::make_unique<CHorizonCorrection>()))
    {
        for (const QString &id :
             {CorrectionIds::Keystoning, CorrectionIds::Warp, CorrectionIds::TiltShift})
            add(std::make_unique<PlainModule>(id));
        using Crop = CCropCorrection;
        using Horizon = CHorizonCorrection;
        QObject::connect(crop, &Crop::rotationAngleIncremented, horizon,
                         &Horizon::rotationAngleIncremented);
        QObject::connect(crop, &Crop::rotationAngleIncrementConfirmed, horizon,
                         &Horizon::rotationAngleIncrementConfirmed);
        QObject::connect(crop, &Crop::rotationAngleReverted, horizon,
                         &Horizon::rotationAngleReverted);
        start();
    }

    void act(const QString &action, const QString &argument = {},
             const QString &module = CorrectionIds::Crop)
    {
        OpenCorrections::act(module, action, argument);
    }
    void openTool() { act(UserActions::SpecificCorrectionActivated, CropActions::ManualCrop); }
    void apply() { act(UserActions::CorrectionApplyed); }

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

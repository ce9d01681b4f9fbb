#include "correctionmodules.h"

#include "corrections/correctionmodulehost.h"
#include "picturepage.h"
#include "tools/anamorphosis/anamorphosiscorrection.h"
#include "tools/crop/cropcorrection.h"
#include "tools/distortion/distortioncorrection.h"
#include "tools/horizon/horizoncorrection.h"
#include "tools/miniature/tiltshiftcorrection.h"
#include "tools/perspective/keystoningcorrection.h"
#include "tools/warp/warpcorrection.h"

void addAllCorrectionModules(CCorrectionModuleHost &host, const PicturePage &page)
{
    host.setAfterScene(page.afterScene());
    auto horizon = std::make_unique<CHorizonCorrection>();
    auto crop = std::make_unique<CCropCorrection>();
    using Crop = CCropCorrection;
    using Horizon = CHorizonCorrection;
    QObject::connect(&page, &PicturePage::scaleChanged, crop.get(),
                     &Crop::onUpdateCropSizeLabelUnits);
    // The crop tool also turns the picture.
    QObject::connect(crop.get(), &Crop::rotationAngleIncremented, horizon.get(),
                     &Horizon::rotationAngleIncremented);
    QObject::connect(crop.get(), &Crop::rotationAngleIncrementConfirmed, horizon.get(),
                     &Horizon::rotationAngleIncrementConfirmed);
    QObject::connect(crop.get(), &Crop::rotationAngleReverted, horizon.get(),
                     &Horizon::rotationAngleReverted);
    QObject::connect(crop.get(), &Crop::turningCancelled, horizon.get(),
                     &Horizon::turningCancelled);

    host.addCorrectionModule(std::make_unique<CDistortionCorrection>());
    host.addCorrectionModule(std::make_unique<CAnamorphosisCorrection>());
    host.addCorrectionModule(std::make_unique<CKeystoningCorrection>());
    host.addCorrectionModule(std::move(horizon));
    host.addCorrectionModule(std::make_unique<CWarpCorrection>());
    host.addCorrectionModule(std::move(crop));
    host.addCorrectionModule(std::make_unique<CTiltShiftCorrection>());
}

#include "horizoninforce.h"

#include "bridge/enginekeys.h"
#include "processing/iprocessengine.h"

bool isHorizonOn(const IProcessEngine &engine)
{
    return engine.getCEParameter(CeKeys::KeystoningHorizonActive).AsBool();
}

bool isHorizonAutomatic(const IProcessEngine &engine)
{
    return engine.getCEParameter(CeKeys::KeystoningHorizonAuto).AsBool();
}

double horizonAngle(IProcessEngine &engine)
{
    if (!isHorizonOn(engine))
        return 0;
    return isHorizonAutomatic(engine) ? engine.getAutoValue(AutoValueType::Horizon).toDouble()
                                      : engine.getCEParameter(CeKeys::KeystoningHorizon).AsDouble();
}

#include "anamorphosiscorrection.h"

#include "anamorphosissettings.h"
#include "bridge/enginekeys.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "processing/iprocessengine.h"
#include "utils/log.h"
#include "utils/serialization.h"

CAnamorphosisCorrection::CAnamorphosisCorrection()
    : CBaseCorrectionModule(CorrectionNumbers::Anamorphosis)
{
}

QString CAnamorphosisCorrection::identifier() const
{
    return CorrectionIds::Anamorphosis;
}

QString CAnamorphosisCorrection::tool() const
{
    const IProcessEngine &engine = *host()->processEngine();
    if (!isModuleEnabled() || !engine.getCEParameter(CeKeys::AnamorphosisActive).AsBool())
        return {};
    return engine.getCEParameter(CeKeys::AnamorphosisType) == CeKeys::Spherical
               ? AnamorphosisActions::Diagonal
               : AnamorphosisActions::HorizontalVertical;
}

void CAnamorphosisCorrection::setModuleEnabled(bool enabled, bool)
{
    storeModuleEnabled(enabled);
    if (!enabled)
        switchOff();
}

void CAnamorphosisCorrection::activateCorrection(const QString &tool)
{
    const bool isDiagonal = tool == AnamorphosisActions::Diagonal;
    if (!CHECK("CAnamorphosisCorrection::activateCorrection",
               isDiagonal || tool == AnamorphosisActions::HorizontalVertical,
               "Module enabled without active correction") ||
        !isModuleEnabled()) {
        switchOff();
        return;
    }
    host()->processEngine()->addCEDictionaryParameters(
        {{CeKeys::AnamorphosisActive, true},
         {CeKeys::AnamorphosisType, isDiagonal ? CeKeys::Spherical : CeKeys::Cylindrical}});
}

// The only thing to apply is that the user has switched the tool off.
void CAnamorphosisCorrection::apply(bool *)
{
    switchOff();
}

void CAnamorphosisCorrection::resetModule(bool)
{
    switchOff();
    emit resetModuleUI();
}

void CAnamorphosisCorrection::switchOff()
{
    IProcessEngine *engine = host()->processEngine();
    engine->removeCEProperty(CeKeys::AnamorphosisActive);
    engine->removeCEProperty(CeKeys::AnamorphosisType);
}

QByteArray CAnamorphosisCorrection::serialize() const
{
    return writeStates({{kEnabled, isModuleEnabled()}});
}

// The tool is a part of the engine's state, which is back already.
void CAnamorphosisCorrection::deserialize(const QByteArray &state, bool, const QString &)
{
    const QVariantMap states = readStates(state);
    if (!states.contains(kEnabled))
        return;
    storeModuleEnabled(states[kEnabled].toBool());
}

CBaseCorrectionSettings *CAnamorphosisCorrection::createSettingsWidget(QWidget *parent)
{
    return new CAnamorphosisSettings(*this, parent);
}

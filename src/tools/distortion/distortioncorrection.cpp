#include "distortioncorrection.h"

#include "bridge/enginekeys.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "distortionoutsidewidget.h"
#include "distortionsettings.h"
#include "editor/undocontroller.h"
#include "processing/iprocessengine.h"
#include "utils/log.h"
#include "utils/serialization.h"

#include <algorithm>

namespace {

const QString kKind = "selectedDistortionType";
const QString kMode = "selectedDistortionMode";

CCEDualString engineType(DistortionMode mode, DistortionKind kind)
{
    if (mode == DistortionMode::Automatic)
        return CeKeys::Auto;
    switch (kind) {
    case DistortionKind::Pincushion:
        return CeKeys::Pincushion;
    case DistortionKind::FishEye:
        return CeKeys::Fisheye;
    case DistortionKind::Barrel:
        break;
    }
    return CeKeys::Barrel;
}

} // namespace

CDistortionCorrection::CDistortionCorrection()
    : CBaseCorrectionModule(CorrectionNumbers::Distortion)
{
}

CDistortionCorrection::~CDistortionCorrection()
{
    CUndoController::instance().unregisterObject(&m_calibration);
}

// Modules come before all else that has a state: the engine needs the calibration when it restores
// its own.
void CDistortionCorrection::doInitialize()
{
    CUndoController::instance().registerObject(&m_calibration);
    CAFModulesManager::instance().init();
}

QString CDistortionCorrection::identifier() const
{
    return CorrectionIds::Distortion;
}

void CDistortionCorrection::setModuleEnabled(bool enabled, bool)
{
    storeModuleEnabled(enabled);
    if (!enabled)
        m_mode = DistortionMode::None;
    updateCEParameters();
}

void CDistortionCorrection::activateCorrection(const QString &mode)
{
    if (mode == DistortionActions::Automatic)
        m_mode = DistortionMode::Automatic;
    else if (CHECK("CDistortionCorrection::activateCorrection", mode == DistortionActions::Manual))
        m_mode = DistortionMode::Manual;
    updateCEParameters();
}

// Sliders write their values themselves.
void CDistortionCorrection::touchAdditionalControl(const QString &control)
{
    if (control == DistortionActions::Barrel)
        m_kind = DistortionKind::Barrel;
    else if (control == DistortionActions::Pincushion)
        m_kind = DistortionKind::Pincushion;
    else if (control == DistortionActions::FishEye)
        m_kind = DistortionKind::FishEye;
    updateCEParameters();
}

// The only thing to apply is that the user has switched the correction off.
void CDistortionCorrection::apply(bool *)
{
    m_mode = DistortionMode::None;
    updateCEParameters();
}

void CDistortionCorrection::resetModule(bool)
{
    m_mode = DistortionMode::None;
    m_kind = DistortionKind::Barrel;
    updateCEParameters();
    emit resetModuleUI();
}

void CDistortionCorrection::updateCEParameters()
{
    IProcessEngine *engine = host()->processEngine();
    const bool isAutomatic = m_mode == DistortionMode::Automatic;
    engine->setCalibrationModule(isAutomatic ? CAFModulesManager::instance().loadedModule()
                                             : nullptr);
    if (!isModuleEnabled() || m_mode == DistortionMode::None) {
        engine->removeCEProperty(CeKeys::DistortionActive);
        engine->removeCEProperty(CeKeys::DistortionType);
        return;
    }
    engine->addCEDictionaryParameters(
        {{CeKeys::DistortionActive, true}, {CeKeys::DistortionType, engineType(m_mode, m_kind)}});
}

QByteArray CDistortionCorrection::serialize() const
{
    return writeStates({{kEnabled, isModuleEnabled()}, {kKind, int(m_kind)}, {kMode, int(m_mode)}});
}

void CDistortionCorrection::deserialize(const QByteArray &state, bool, const QString &)
{
    const QVariantMap states = readStates(state);
    if (states.isEmpty())
        return;
    storeModuleEnabled(states.value(kEnabled).toBool());
    m_kind = DistortionKind(std::clamp(states.value(kKind).toInt(), 0, 2));
    m_mode = DistortionMode(std::clamp(states.value(kMode, 2).toInt(), 0, 2));
    if (m_mode == DistortionMode::Automatic && !CAFModulesManager::instance().hasLoadedModule())
        m_mode = DistortionMode::None; // the file has gone since
    updateCEParameters();
}

COutsidePanelWidget *CDistortionCorrection::createOutsidePanelWidget(QWidget *parent)
{
    return new DistortionOutsideWidget(parent);
}

CBaseCorrectionSettings *CDistortionCorrection::createSettingsWidget(QWidget *parent)
{
    return new CDistortionSettings(*this, parent);
}

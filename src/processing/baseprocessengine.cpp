#include "baseprocessengine.h"

#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "calibration/afmodulesmanager.h"
#include "enginestate.h"
#include "utils/log.h"

using namespace Processing;

// ---- The state as a whole

QByteArray CBaseProcessEngine::serialize() const
{
    return EngineState{
        .parameters = m_corrections.parameters,
        .orientation = m_corrections.orientation,
        .cameraOrientation = m_corrections.picture.cameraOrientation,
        .warp = m_corrections.warp,
    }
        .toBytes();
}

void CBaseProcessEngine::deserialize(const QByteArray &bytes, bool reprocess, const QString &)
{
    auto state = EngineState::fromBytes(bytes);
    if (!CHECK("CProcessEngine::deserialize", state, "problems in serialization"))
        return;
    if (CeUtils::usesCalibration(state->parameters) &&
        !CAFModulesManager::instance().hasLoadedModule()) {
        state->parameters.RemoveValueForKey(CeKeys::DistortionType);
        state->parameters.RemoveValueForKey(CeKeys::DistortionIntensity);
    }
    if (!CHECK("CProcessEngine::deserialize",
               state->cameraOrientation == initialImageCameraOrientation()))
        state->orientation = m_corrections.orientation;

    m_corrections.warp = state->warp;
    const bool isTurned = state->orientation != m_corrections.orientation;
    m_corrections.orientation = state->orientation;
    const bool isCorrected = m_corrections.replace(state->parameters);
    if (isTurned || isCorrected)
        onCorrectionsChanged();
    // Sharper pictures are requested when these have arrived.
    if (isTurned || reprocess)
        forceProcessImage();
    else if (isCorrected)
        processLoResResultImage(true);
}

bool CBaseProcessEngine::isImageProcessingNeeded(const QByteArray &oldState,
                                                 const QByteArray &newState) const
{
    return looksDifferent(oldState, newState);
}

void CBaseProcessEngine::resetDictionaries()
{
    m_corrections.baseline = {};
    resetAfterDictionary(true);
}

void CBaseProcessEngine::resetAfterDictionary(bool dropCrop)
{
    const Juv::Value crop = getCEParameter(CeKeys::CropRect);
    const Juv::Value isAutomatic = getCEParameter(CeKeys::CropAuto);
    Juv::Dictionary kept;
    if (!dropCrop && crop.IsValid() && isAutomatic.IsValid()) {
        kept.SetValueForKey(CeKeys::CropRect, crop);
        kept.SetValueForKey(CeKeys::CropAuto, isAutomatic);
    }
    if (m_corrections.replace(kept))
        onCorrectionsChanged();
}

// ---- Parameters

bool CBaseProcessEngine::change(CCEDualString key, const Juv::Value &value)
{
    return !key.isEmpty() && addCEDictionaryParameters({{std::string(key.text()), value}});
}

bool CBaseProcessEngine::removeCEProperty(CCEDualString key)
{
    if (!m_corrections.remove(key))
        return false;
    publishChange();
    renderSoon();
    emit ceParamsChanged();
    return true;
}

bool CBaseProcessEngine::addCEDictionaryParameters(const Juv::Dictionary &parameters)
{
    if (!CHECK("CProcessEngine::addCEDictionaryParametersHelper", parameters.Count() > 0,
               "dictionary in addCEDictionaryParametersHelper is empty") ||
        !m_corrections.add(parameters))
        return false;
    publishChange();
    renderSoon();
    emit ceParamsChanged();
    return true;
}

bool CBaseProcessEngine::addCEDictionaryParametersFast(const Juv::Dictionary &parameters)
{
    if (!CHECK("CProcessEngine::addCEDictionaryParametersHelper", parameters.Count() > 0,
               "dictionary in addCEDictionaryParametersHelper is empty"))
        return false;
    if (!m_corrections.add(parameters)) {
        renderWaiting();
        return false;
    }
    publishChange();
    processLoResResultImage(true);
    return true;
}

void CBaseProcessEngine::publishChange()
{
    emit correctionsChanging();
    onCorrectionsChanged();
}

void CBaseProcessEngine::rememberParameters(const Juv::Dictionary &parameters)
{
    m_corrections.add(parameters);
}

Juv::Value CBaseProcessEngine::getCEParameter(CCEDualString key) const
{
    return m_corrections.parameters.GetValueForKey(key);
}

bool CBaseProcessEngine::setNormalizedKeystoningPointsOnOriginalImage(const QList<QPointF> &points)
{
    if (!m_corrections.setPerspectivePoints(points))
        return false;
    publishChange();
    processLoResResultImage(true);
    emit ceParamsChanged();
    return true;
}

QList<QPointF> CBaseProcessEngine::getNormalizedKeystoningPointsOnOriginalImage() const
{
    return m_corrections.perspectivePoints();
}

void CBaseProcessEngine::applyWarpGrid()
{
    const WarpGrid &warp = m_corrections.warp;
    if (CHECK("CProcessEngine::applyWarpGrid", warp.inPoints.size() == warp.outPoints.size()) &&
        !warp.inPoints.isEmpty())
        addCEDictionaryParameters(warp.parameters());
}

// ---- Unsaved changes

Juv::Dictionary CBaseProcessEngine::savedDictionaryCopy() const
{
    return m_corrections.saved ? m_corrections.saved->parameters : Juv::Dictionary();
}

void CBaseProcessEngine::setCurrentDictionaryAsSaveDictionary()
{
    m_corrections.saved = m_corrections.current();
}

void CBaseProcessEngine::addBaselineParameters(const Juv::Dictionary &parameters)
{
    m_corrections.baseline.AddEntriesFromDictionary(parameters);
}

bool CBaseProcessEngine::isPictureChanged() const
{
    return isPictureLoaded() && m_corrections.isChanged();
}

bool CBaseProcessEngine::differsFromBaseline(bool ignoreOrientation) const
{
    return !originalImageSize().isEmpty() && m_corrections.differsFromBaseline(ignoreOrientation);
}

// ---- Crop and orientation

void CBaseProcessEngine::setCropRect(const Juv::ValueArray &rect)
{
    if (!CHECK("CProcessEngine::setCropRect", rect.Count() == 4) ||
        !m_corrections.setEngineCrop(rect))
        return;
    onCorrectionsChanged();
    processLoResResultImage(false);
}

void CBaseProcessEngine::storeCropRect(const QRectF &rect)
{
    if (m_corrections.setCropRect(rect))
        onCorrectionsChanged();
}

void CBaseProcessEngine::changeImageOrientationFromCurrentState(ImageOrientation::Action action,
                                                                bool splitView)
{
    setImageOrientation(m_corrections.orientation.transformed(action), splitView);
}

// ---- The picture

QString CBaseProcessEngine::inputMegapixels() const
{
    const QSizeF size = originalImageSize();
    return size.isEmpty() ? QString() : QString::number(size.width() * size.height() / 1e6, 'f', 1);
}

void CBaseProcessEngine::forceProcessImage()
{
    processLoResResultImage(true);
    processLoResInitialImage();
}

QPointF CBaseProcessEngine::convertPointWithCE(const QPointF &point,
                                               ConversionDirection direction) const
{
    return convertPointsWithCE({point}, direction).value(0, point);
}

QPointF CBaseProcessEngine::clampPointToImage(const QPointF &point) const
{
    const QSizeF size = originalImageSize();
    const QPointF stored = convertPointWithCE(point, ConversionDirection::AfterToInitial);
    const QPointF nearest(qBound(0.0, stored.x(), size.width()),
                          qBound(0.0, stored.y(), size.height()));
    return nearest == stored ? point
                             : convertPointWithCE(nearest, ConversionDirection::InitialToAfter);
}

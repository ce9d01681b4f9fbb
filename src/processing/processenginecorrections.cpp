// The corrections of the opened picture: parameters, crop, orientation, and what follows from them.

#include "afmodulesmanager.h"
#include "automaticvalues.h"
#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "bridge/keystoningpoints.h"
#include "engineparameters.h"
#include "openedpicture.h"
#include "pointconversion.h"
#include "processengine.h"
#include "utils/log.h"

using namespace JUV_NAMESPACE;
using namespace Processing;

namespace {

bool isSame(const Juv::Value &a, const Juv::Value &b)
{
    return a.IsNumber() && b.IsNumber() ? CeUtils::fuzzyEquals(a.AsDouble(), b.AsDouble()) : a == b;
}

QRectF toRect(const Juv::ValueArray &crop)
{
    return {crop[0].AsDouble(), crop[1].AsDouble(), crop[2].AsDouble(), crop[3].AsDouble()};
}

// Between the displayed picture and the stored one, both 0 to 1 across.

QRectF orientNormalizedRect(const QRectF &displayed, ImageOrientation orientation)
{
    return QRectF(orientation.mapNormalizedPoint(displayed.topLeft()),
                  orientation.mapNormalizedPoint(displayed.bottomRight()))
        .normalized();
}

QRectF unorientNormalizedRect(const QRectF &stored, ImageOrientation orientation)
{
    return QRectF(orientation.mapToTarget(stored.topLeft()),
                  orientation.mapToTarget(stored.bottomRight()))
        .normalized();
}

} // namespace

// ---- The state as a whole

QByteArray CProcessEngine::serialize() const
{
    return EngineState{
        .before = m_state.before,
        .after = m_state.after,
        .resultKeystoningPoints =
            m_picture ? resultKeystoningPoints(m_state, m_picture->targets) : Juv::ValueArray(),
        .orientation = m_state.orientation,
        .cameraOrientation = initialImageCameraOrientation(),
        .warp = m_warp,
    }
        .toBytes();
}

void CProcessEngine::deserialize(const QByteArray &bytes, bool reprocess, const QString &)
{
    auto state = EngineState::fromBytes(bytes);
    if (!CHECK("CProcessEngine::deserialize", state, "problems in serialization"))
        return;
    if (state->after.GetValueForKey(CeKeys::DistortionActive).AsBool() &&
        state->after.GetValueForKey(CeKeys::DistortionType) == CeKeys::Auto &&
        !CAFModulesManager::instance().hasLoadedModule()) {
        state->after.RemoveValueForKey(CeKeys::DistortionType);
        state->after.RemoveValueForKey(CeKeys::DistortionIntensity);
    }
    m_warp = state->warp;
    m_state.before = state->before;
    if (CHECK("CProcessEngine::deserialize",
              state->cameraOrientation == initialImageCameraOrientation()))
        m_state.orientation = state->orientation;
    setAfter(state->after);
    if (!reprocess)
        return;
    if (const auto previews = this->previews()) {
        previews->forgetSize(View::Before);
        forceProcessImage(); // sharper pictures are asked for when these have come
    }
}

bool CProcessEngine::isImageProcessingNeeded(const QByteArray &oldState,
                                             const QByteArray &newState) const
{
    return looksDifferent(oldState, newState);
}

void CProcessEngine::publishState()
{
    m_sharedState.set(m_state);
}

void CProcessEngine::setAfter(const Parameters &after)
{
    m_state.after = after;
    // Whatever came with the parameters: pictures, points and crops share one orientation.
    for (Parameters *parameters : {&m_state.before, &m_state.after}) {
        if (m_state.orientation == ImageOrientation())
            parameters->RemoveValueForKey(CeKeys::OutputOrientation);
        else
            parameters->SetValueForKey(CeKeys::OutputOrientation, m_state.orientation.toString());
    }
    ++m_state.revision;
    publishState();
    if (const auto previews = this->previews()) {
        previews->forgetSize(View::After);
        previews->cancelSharpened();
    }
}

void CProcessEngine::resetDictionaries()
{
    m_baseline = {};
    m_state.before = {};
    setAfter({});
}

void CProcessEngine::resetAfterDictionary(bool dropCrop)
{
    const Juv::Value crop = getCEParameter(CeKeys::CropRect);
    const Juv::Value isAutomatic = getCEParameter(CeKeys::CropAuto);
    Parameters after;
    if (!dropCrop && crop.IsValid() && isAutomatic.IsValid()) {
        after.SetValueForKey(CeKeys::CropRect, crop);
        after.SetValueForKey(CeKeys::CropAuto, isAutomatic);
    }
    setAfter(after);
}

// ---- Parameters

bool CProcessEngine::changeCEPropertyInt(CCEDualString key, int value)
{
    return changeProperty(key, value);
}

bool CProcessEngine::changeCEPropertyFloat(CCEDualString key, double value)
{
    return changeProperty(key, value);
}

bool CProcessEngine::changeCEPropertyString(CCEDualString key, CCEDualString value)
{
    return changeProperty(key, value);
}

bool CProcessEngine::changePropertyBool(CCEDualString key, bool value)
{
    return changeProperty(key, value);
}

bool CProcessEngine::changePropertyValueArray(CCEDualString key, const Juv::ValueArray &value)
{
    return changeProperty(key, value);
}

bool CProcessEngine::changeProperty(CCEDualString key, const Juv::Value &value)
{
    if (key.isEmpty())
        return false;
    Parameters parameters;
    parameters.SetValueForKey(key, value);
    return addParameters(parameters, Render::Soon);
}

bool CProcessEngine::removeCEProperty(CCEDualString key)
{
    if (!getCEParameter(key).IsValid())
        return false;
    Parameters after = m_state.after;
    after.RemoveValueForKey(key);
    setAfter(after);
    renderChange(Render::Soon);
    return true;
}

bool CProcessEngine::addCEDictionaryParameters(const Juv::Dictionary &parameters)
{
    return addParameters(parameters, Render::Soon);
}

bool CProcessEngine::addCEDictionaryParametersFast(const Juv::Dictionary &parameters)
{
    return addParameters(parameters, Render::Now);
}

bool CProcessEngine::addParameters(const Parameters &parameters, Render when)
{
    if (!CHECK("CProcessEngine::addCEDictionaryParametersHelper", parameters.Count() > 0,
               "dictionary in addCEDictionaryParametersHelper is empty"))
        return false;
    bool changes = false;
    parameters.Apply([&](const std::string &key, const Juv::Value &value) {
        const Juv::Value &current = m_state.after.GetValueForKey(key);
        changes = changes || !current.IsValid() || !isSame(current, value);
    });
    if (!changes)
        return false;
    Parameters after = m_state.after;
    after.AddEntriesFromDictionary(parameters);
    setAfter(after);
    renderChange(when);
    return true;
}

void CProcessEngine::renderChange(Render when)
{
    if (when == Render::Now) {
        processLoResResultImage(true);
        return;
    }
    if (previews())
        m_reprocessTimer.start();
    emit ceParamsChanged();
}

Juv::Value CProcessEngine::getCEParameter(CCEDualString key) const
{
    return m_state.after.GetValueForKey(key);
}

Juv::Dictionary CProcessEngine::afterDictionaryCopy() const
{
    return m_state.after;
}

bool CProcessEngine::setNormalizedKeystoningPointsOnOriginalImage(const QList<QPointF> &points)
{
    const Juv::ValueArray array = CeUtils::keystoingPointsToArray(points);
    Parameters after = m_state.after;
    if (CeUtils::isDefaultKeystoningPoints(array))
        after.RemoveValueForKey(CeKeys::KeystoningPoints);
    else
        after.SetValueForKey(CeKeys::KeystoningPoints, array);
    if (after == m_state.after)
        return false;
    setAfter(after);
    processLoResResultImage(true);
    emit ceParamsChanged();
    return true;
}

QList<QPointF> CProcessEngine::getNormalizedKeystoningPointsOnOriginalImage() const
{
    return CeUtils::arrayToKeystoingPoints(getCEParameter(CeKeys::KeystoningPoints).AsValueArray());
}

QVariant CProcessEngine::getAutoValue(AutoValueType type, bool *available)
{
    const QVariant value =
        m_picture ? automaticValue(type, m_state, m_picture->targets) : QVariant();
    if (available)
        *available = value.isValid();
    return value;
}

void CProcessEngine::setCalibrationModule(const Juv::CalibrationModulePtr &module)
{
    const CJuvImageWrapperPtr picture = image();
    m_saving.wait(); // files get the correction that was seen when they were asked for
    if (!picture || picture != image() || m_picture->agent->GetProfile() == module)
        return;
    if (const auto previews = this->previews())
        previews->stop();
    m_picture->targets.clear();

    const auto exif = m_picture->image->effectiveMetadata()->GetExifRepresentation();
    const bool accepted = module && exif ? m_picture->agent->SetProfileWithImageInfo(module, *exif)
                                         : m_picture->agent->SetProfile(module);
    CHECK("CProcessEngine::setCalibrationModule", accepted);
    setAfter(m_state.after);
    forceProcessImage();
}

// ---- Changes that a file doesn't have

Juv::Dictionary CProcessEngine::savedDictionaryCopy() const
{
    return m_saved;
}

void CProcessEngine::setCurrentDictionaryAsSaveDictionary()
{
    onSaved(m_state.after, m_state.orientation);
}

void CProcessEngine::addBaselineParameters(const Juv::Dictionary &parameters)
{
    m_baseline.AddEntriesFromDictionary(parameters);
}

// Without the two entries that may say nothing: the orientation, which is compared by itself, and a
// crop ratio that is the picture's own.
CProcessEngine::Parameters CProcessEngine::withoutNeutral(Parameters parameters) const
{
    parameters.RemoveValueForKey(CeKeys::OutputOrientation);
    if (CeUtils::isOriginalAspectRatio(parameters.GetValueForKey(CeKeys::CropRatio).AsDouble(),
                                       originalImageSize()))
        parameters.RemoveValueForKey(CeKeys::CropRatio);
    return parameters;
}

CProcessEngine::Parameters CProcessEngine::userCorrections(const Parameters &after) const
{
    return withoutNeutral(CeUtils::compactDictionary(after, m_state.category, m_state.flags));
}

bool CProcessEngine::isPictureChanged() const
{
    if (!isPictureLoaded())
        return false;
    Parameters saved = withoutNeutral(m_baseline);
    saved.AddEntriesFromDictionary(userCorrections(m_saved));
    return !m_isSaved || m_state.orientation != m_savedOrientation ||
           !(saved == userCorrections(m_state.after));
}

bool CProcessEngine::differsFromBaseline(bool ignoreOrientation) const
{
    if (!m_picture)
        return false;
    return (!ignoreOrientation && m_state.orientation != m_picture->cameraOrientation) ||
           !(userCorrections(m_state.after) == withoutNeutral(m_baseline));
}

// ---- Crop

void CProcessEngine::setCropRect(const Juv::ValueArray &rect)
{
    if (!CHECK("CProcessEngine::setCropRect", rect.Count() == 4))
        return;
    Parameters after = m_state.after;
    if (!(rect == CeUtils::fullImageRectArray())) {
        after.SetValueForKey(CeKeys::CropAuto, false);
        after.SetValueForKey(CeKeys::CropRect, rect);
    } else if (getCEParameter(CeKeys::CropRect).IsValid()) {
        after.RemoveValueForKey(CeKeys::CropAuto);
        after.RemoveValueForKey(CeKeys::CropRect);
    }
    if (after == m_state.after)
        return;
    setAfter(after);
    processLoResResultImage(false);
}

void CProcessEngine::storeCropRect(const QRectF &rect)
{
    const QRectF stored = orientNormalizedRect(rect, m_state.orientation);
    Parameters after = m_state.after;
    after.SetValueForKey(CeKeys::CropRect,
                         Juv::ValueArray{stored.x(), stored.y(), stored.width(), stored.height()});
    setAfter(after);
}

QRectF CProcessEngine::currentCropRect() const
{
    const Juv::ValueArray crop = getCEParameter(CeKeys::CropRect).AsValueArray();
    return crop.Count() == 4 ? unorientNormalizedRect(toRect(crop), m_state.orientation)
                             : QRectF(0, 0, 1, 1);
}

QRectF CProcessEngine::currentAutoCropRect(bool recompute)
{
    Parameters found;
    if (recompute && m_picture) {
        PictureState state = m_state;
        state.after.SetValueForKey(CeKeys::CropActive, true);
        state.after.SetValueForKey(CeKeys::CropAuto, true);
        state.after.RemoveValueForKey(CeKeys::CropRect);
        Juv::Target *const target =
            m_picture->targets.target("automatic crop", Juv::CorrectionMode::Preview,
                                      afterParameters(state, m_picture->targets));
        if (target && target->EnsurePrepared())
            found = target->GetOutputParams();
    } else if (const auto previews = this->previews()) {
        found = previews->outputParameters();
    }
    const Juv::Value &crop = found.GetValueForKey(CeKeys::CropRectAuto);
    if (!CHECK("CProcessEngine::currentAutoCropRect", crop.IsValueArray()))
        return {0, 0, 1, 1};
    return unorientNormalizedRect(
        CeUtils::juvCropToQRectF(crop.AsValueArray(), m_picture->cropDecimals),
        m_state.orientation);
}

QRectF CProcessEngine::getActualCropRect() const
{
    const auto previews = this->previews();
    const Parameters shown =
        CeUtils::preprocessDictionary(m_state.after, m_state.category, m_state.flags);
    if (!previews || !shown.GetValueForKey(CeKeys::CropActive).AsBool())
        return {};
    const Juv::Value crop = shown.GetValueForKey(CeKeys::CropAuto).AsBool()
                                ? previews->outputParameters().GetValueForKey(CeKeys::CropRectAuto)
                                : shown.GetValueForKey(CeKeys::CropRect);
    return crop.AsValueArray().Count() == 4
               ? unorientNormalizedRect(toRect(crop.AsValueArray()), m_state.orientation)
               : QRectF();
}

// ---- Orientation

ImageOrientation CProcessEngine::currentImageOrientation() const
{
    return m_state.orientation;
}

ImageOrientation CProcessEngine::initialImageCameraOrientation() const
{
    return m_picture ? m_picture->cameraOrientation : ImageOrientation();
}

void CProcessEngine::setOrientation(ImageOrientation orientation)
{
    m_state.orientation = orientation;
    setAfter(m_state.after);
}

void CProcessEngine::setImageOrientation(ImageOrientation orientation, bool splitView)
{
    const auto previews = this->previews();
    if (!previews)
        return;
    m_reprocessTimer.stop();
    previews->cancelAll();
    setOrientation(orientation);
    previews->forgetSize(View::Before);
    previews->requestRotated(splitView);
}

void CProcessEngine::changeImageOrientationFromCurrentState(ImageOrientation::Action action,
                                                            bool splitView)
{
    setImageOrientation(m_state.orientation.transformed(action), splitView);
}

// ---- Points

QList<QPointF> CProcessEngine::convertPointsWithCE(const QList<QPointF> &points,
                                                   ConversionDirection direction) const
{
    if (!m_picture || points.isEmpty())
        return points;
    return convertPoints(m_state, m_picture->targets, points, direction);
}

QPointF CProcessEngine::convertPointWithCE(const QPointF &point,
                                           ConversionDirection direction) const
{
    return convertPointsWithCE({point}, direction).value(0, point);
}

QPointF CProcessEngine::clampPointToImage(const QPointF &point) const
{
    const QSizeF size = originalImageSize();
    const QPointF stored = convertPointWithCE(point, ConversionDirection::AfterToInitial);
    const QPointF nearest(qBound(0.0, stored.x(), size.width()),
                          qBound(0.0, stored.y(), size.height()));
    return nearest == stored ? point
                             : convertPointWithCE(nearest, ConversionDirection::InitialToAfter);
}

QList<QPointF> CProcessEngine::mapToCorrectedPoints(const QList<QPointF> &points, bool normalized,
                                                    bool skipWarp) const
{
    return mapPoints(points, Projection::ToCorrected, {normalized, skipWarp});
}

QList<QPointF> CProcessEngine::mapToInputImagePoints(const QList<QPointF> &points, bool normalized,
                                                     bool skipWarp) const
{
    return mapPoints(points, Projection::ToStored, {normalized, skipWarp});
}

QList<QPointF> CProcessEngine::mapPoints(const QList<QPointF> &points, Projection projection,
                                         ProjectionOptions options) const
{
    if (!m_picture || points.isEmpty())
        return {};
    TargetCache &targets = m_picture->targets;
    return projectPoints(targets.converter("after", uncroppedParameters(m_state, targets)), points,
                         projection, options);
}

QList<QPointF> CProcessEngine::getDisplayWarpPoints() const
{
    return m_warp.displayPoints;
}

void CProcessEngine::applyWarpGrid()
{
    if (!CHECK("CProcessEngine::applyWarpGrid",
               m_warp.inPoints.size() == m_warp.outPoints.size()) ||
        m_warp.inPoints.isEmpty())
        return;
    Parameters grids;
    grids.SetValueForKey(CeKeys::PointsPerRow, int(m_warp.pointsPerRow));
    grids.SetValueForKey(CeKeys::PointsPerColumn, int(m_warp.pointsPerColumn));
    grids.SetValueForKey(CeKeys::InputGrid, flattened(m_warp.inPoints));
    grids.SetValueForKey(CeKeys::OutputGrid, flattened(m_warp.outPoints));
    Parameters parameters;
    parameters.SetValueForKey(CeKeys::GridWarpingActive, true);
    parameters.SetValueForKey(CeKeys::GridWarpingGrids, grids);
    addCEDictionaryParameters(parameters);
}

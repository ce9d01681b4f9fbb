// The geometry of the opened picture with its corrections: sizes, automatic values, crops and
// points.

#include "automaticvalues.h"
#include "bridge/enginedictionary.h"
#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "openedpicture.h"
#include "pointconversion.h"
#include "processengine.h"
#include "renderparameters.h"

using namespace Processing;

namespace {

QSize sizeOf(TargetCache &targets, const std::string &name, const Juv::Dictionary &parameters)
{
    Juv::Target *const target = targets.target(name, Juv::CorrectionMode::Preview, parameters);
    return target ? fullSize(*target) : QSize();
}

} // namespace

QSize CProcessEngine::getSizeOfProcessedInitialImage() const
{
    return m_picture ? sizeOf(m_picture->targets, "before", beforeParameters(presentState()))
                     : QSize();
}

QSize CProcessEngine::getSizeOfProcessedResultImage() const
{
    return m_picture ? sizeOf(m_picture->targets, "shown",
                              afterParameters(presentState(), m_picture->targets))
                     : QSize();
}

bool CProcessEngine::isPictureChanged() const
{
    return CBaseProcessEngine::isPictureChanged() || (isPictureLoaded() && isCropChanged());
}

// An automatic crop is as large as it can be: one that shows something else has another size.
bool CProcessEngine::isCropChanged() const
{
    if (!m_corrections.kept())
        return false;
    PictureState kept = presentState();
    kept.parameters = m_corrections.kept()->parameters;
    return !looksSame(kept, presentState()) &&
           sizeOf(m_picture->targets, "kept", afterParameters(kept, m_picture->targets)) !=
               getSizeOfProcessedResultImage();
}

QVariant CProcessEngine::getAutoValue(AutoValueType type, bool *available)
{
    const QVariant value =
        m_picture ? automaticValue(type, presentState(), m_picture->targets) : QVariant();
    if (available)
        *available = value.isValid();
    return value;
}

QRectF CProcessEngine::currentAutoCropRect(bool recompute)
{
    Juv::Dictionary found;
    if (recompute && m_picture) {
        PictureState state = presentState();
        state.parameters.SetValueForKey(CeKeys::CropActive, true);
        state.parameters.SetValueForKey(CeKeys::CropAuto, true);
        state.parameters.RemoveValueForKey(CeKeys::CropRect);
        Juv::Target *const target =
            m_picture->targets.target("automatic crop", Juv::CorrectionMode::Preview,
                                      afterParameters(state, m_picture->targets));
        if (target && target->EnsurePrepared())
            found = target->GetOutputParams();
    } else if (const auto previews = this->previews()) {
        found = previews->outputParameters();
    }
    const Juv::Value &crop = found.GetValueForKey(CeKeys::CropRectAuto);
    if (!crop.IsValueArray())
        return {0, 0, 1, 1}; // these corrections yield no picture
    return m_corrections.orientation.mapToTarget(
        CeUtils::juvCropToQRectF(crop.AsValueArray(), m_picture->cropDecimals));
}

QRectF CProcessEngine::getActualCropRect() const
{
    const auto previews = this->previews();
    const PictureState state = presentState();
    const Juv::Dictionary shown =
        CeUtils::preprocessDictionary(state.parameters, state.category, state.flags);
    if (!previews || !shown.GetValueForKey(CeKeys::CropActive).AsBool())
        return {};
    const Juv::Value crop = shown.GetValueForKey(CeKeys::CropAuto).AsBool()
                                ? previews->outputParameters().GetValueForKey(CeKeys::CropRectAuto)
                                : shown.GetValueForKey(CeKeys::CropRect);
    return crop.AsValueArray().Count() == 4 ? m_corrections.orientation.mapToTarget(
                                                  CeUtils::juvCropToQRectF(crop.AsValueArray(), 10))
                                            : QRectF();
}

// ---- Points

QList<QPointF> CProcessEngine::convertPointsWithCE(const QList<QPointF> &points,
                                                   ConversionDirection direction) const
{
    if (!m_picture || points.isEmpty())
        return points;
    return convertPoints(presentState(), m_picture->targets, points, direction);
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
    return projectPoints(targets.converter("after", uncroppedParameters(presentState(), targets)),
                         points, projection, options);
}

#include "pointconversion.h"

#include "renderparameters.h"
#include "targetcache.h"
#include "utils/log.h"

using namespace JUV_NAMESPACE;
using Juv::ICoordConverter;

namespace Processing {

QList<QPointF> projectPoints(const ICoordConverter *converter, const QList<QPointF> &points,
                             Projection projection, ProjectionOptions options)
{
    if (!converter)
        return {};
    const bool forward = projection == Projection::ToCorrected;
    const char *const from = forward ? ICoordConverter::kInputImage : ICoordConverter::kOutputImage;
    const char *const to = forward ? ICoordConverter::kOutputImage : ICoordConverter::kInputImage;
    const auto project =
        options.normalized ? &ICoordConverter::ProjectNormalized : &ICoordConverter::Project;
    ICoordConverter::SkippedCorrections skipped;
    if (options.skipWarp)
        skipped.push_back(ICoordConverter::kGridWarpingCorrection);

    QList<QPointF> projected;
    projected.reserve(points.size());
    for (const QPointF &point : points) {
        double x = 0;
        double y = 0;
        if (!(converter->*project)(from, point.x(), point.y(), to, x, y, skipped)) {
            writeLog('W', "projectPoints", "Converter projection error");
            return {};
        }
        projected.append({x, y});
    }
    return projected;
}

Juv::ValueArray flattened(const QList<QPointF> &points)
{
    Juv::ValueArray array;
    for (const QPointF &point : points) {
        array.Append(point.x());
        array.Append(point.y());
    }
    return array;
}

QList<QPointF> convertPoints(const PictureState &state, TargetCache &targets,
                             const QList<QPointF> &points, ConversionDirection direction)
{
    const auto before = [&](const QList<QPointF> &points, Projection projection) {
        return projectPoints(targets.converter("before", beforeParameters(state)), points,
                             projection);
    };
    const auto after = [&](const QList<QPointF> &points, Projection projection) {
        return projectPoints(targets.converter("after", uncroppedParameters(state, targets)),
                             points, projection);
    };
    switch (direction) {
    case ConversionDirection::BeforeToAfter:
        return after(before(points, Projection::ToStored), Projection::ToCorrected);
    case ConversionDirection::AfterToBefore:
        return before(after(points, Projection::ToStored), Projection::ToCorrected);
    case ConversionDirection::BeforeToInitial:
        return before(points, Projection::ToStored);
    case ConversionDirection::InitialToBefore:
        return before(points, Projection::ToCorrected);
    case ConversionDirection::AfterToInitial:
        return after(points, Projection::ToStored);
    case ConversionDirection::InitialToAfter:
        return after(points, Projection::ToCorrected);
    }
    return {};
}

} // namespace Processing

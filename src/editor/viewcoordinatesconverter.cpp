#include "viewcoordinatesconverter.h"

#include "processing/iprocessengine.h"
#include "viewinterface.h"

#include <algorithm>

namespace {

double scrollFraction(double scale, double pictureLength, double viewLength, double point,
                      double offset)
{
    const double hidden = scale * pictureLength - viewLength;
    if (hidden <= 0)
        return 0.5;
    return std::clamp((scale * point - offset - viewLength / 2) / hidden, 0.0, 1.0);
}

} // namespace

PicturePoints CViewCoordinatesConverter::getPoints(const IProcessEngine &engine,
                                                   const IViewInterface &view, QPointF viewPoint)
{
    const QPointF scenePoint = view.viewportTransform().inverted().map(viewPoint);
    PicturePoints points = pointsOfScenePoint(engine, view, scenePoint);
    points.offset = viewPoint - view.centre();
    return points;
}

PicturePoints CViewCoordinatesConverter::pointsOfScenePoint(const IProcessEngine &engine,
                                                            const IViewInterface &view,
                                                            QPointF scenePoint)
{
    const QPointF origin = cropOrigin(engine);
    if (view.isBeforeView()) {
        const QPointF after =
            engine.convertPointWithCE(scenePoint, ConversionDirection::BeforeToAfter);
        return {{}, scenePoint, after - origin};
    }
    const QPointF before =
        engine.convertPointWithCE(scenePoint + origin, ConversionDirection::AfterToBefore);
    return {{}, before, scenePoint};
}

QPointF CViewCoordinatesConverter::cropOrigin(const IProcessEngine &engine)
{
    const QRectF crop = engine.getActualCropRect();
    if (crop.isEmpty())
        return {};
    const QSizeF shown = engine.cachedSizeOfProcessedResultImage();
    return {crop.x() * shown.width() / crop.width(), crop.y() * shown.height() / crop.height()};
}

QPointF CViewCoordinatesConverter::getPreviewPositionForPoint(const IViewInterface &view,
                                                              QPointF offset, QPointF scenePoint)
{
    const double scale = view.transform().m11();
    const QRectF scene = view.sceneRect();
    return {scrollFraction(scale, scene.width(), view.width(), scenePoint.x(), offset.x()),
            scrollFraction(scale, scene.height(), view.height(), scenePoint.y(), offset.y())};
}

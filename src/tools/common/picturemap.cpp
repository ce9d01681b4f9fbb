#include "picturemap.h"

#include "editor/viewcoordinatesconverter.h"
#include "processing/iprocessengine.h"

#include <algorithm>

QList<QPointF> PictureMap::toScene(const QList<QPointF> &stored) const
{
    const QSize size = m_engine.originalImageSize();
    QList<QPointF> points;
    for (const QPointF &point : stored)
        points.append({point.x() * size.width(), point.y() * size.height()});
    points = m_engine.convertPointsWithCE(points, ConversionDirection::InitialToAfter);
    const QPointF origin = CViewCoordinatesConverter::cropOrigin(m_engine);
    for (QPointF &point : points)
        point -= origin;
    return points;
}

QList<QPointF> PictureMap::toStored(const QList<QPointF> &scenePoints) const
{
    QList<QPointF> points = toStoredPlane(scenePoints);
    for (QPointF &point : points)
        point = {std::clamp(point.x(), 0.0, 1.0), std::clamp(point.y(), 0.0, 1.0)};
    return points;
}

QList<QPointF> PictureMap::toStoredPlane(const QList<QPointF> &scenePoints) const
{
    const QSize size = m_engine.originalImageSize();
    if (size.isEmpty())
        return {};
    const QPointF origin = CViewCoordinatesConverter::cropOrigin(m_engine);
    QList<QPointF> points = scenePoints;
    for (QPointF &point : points)
        point += origin;
    points = m_engine.convertPointsWithCE(points, ConversionDirection::AfterToInitial);
    for (QPointF &point : points)
        point = {point.x() / size.width(), point.y() / size.height()};
    return points;
}

QPointF PictureMap::nearestOnPicture(QPointF scenePoint, const QRectF &sceneRect) const
{
    const QPointF origin = CViewCoordinatesConverter::cropOrigin(m_engine);
    const QPointF nearest = m_engine.clampPointToImage(scenePoint + origin) - origin;
    return {std::clamp(nearest.x(), sceneRect.left(), sceneRect.right()),
            std::clamp(nearest.y(), sceneRect.top(), sceneRect.bottom())};
}

#include "picturemap.h"

#include "editor/viewcoordinatesconverter.h"
#include "processing/iprocessengine.h"

#include <QPolygonF>

#include <algorithm>

QPointF nearestIn(const QRectF &rect, QPointF point)
{
    return {std::clamp(point.x(), rect.left(), rect.right()),
            std::clamp(point.y(), rect.top(), rect.bottom())};
}

// The engine only returns the cropped size. But it has the same places in pixels and in fractions
// of the whole picture.
QSizeF PictureMap::wholeSize() const
{
    const QSizeF stored = m_engine.originalImageSize();
    const QPolygonF corners(QRectF({}, stored));
    const QSizeF pixels =
        QPolygonF(m_engine.convertPointsWithCE(corners, ConversionDirection::InitialToAfter))
            .boundingRect()
            .size();
    const QSizeF fractions = QPolygonF(m_engine.mapToCorrectedPoints(QPolygonF(QRectF(0, 0, 1, 1))))
                                 .boundingRect()
                                 .size();
    if (fractions.isEmpty())
        return m_engine.getSizeOfProcessedResultImage();
    return QSizeF(pixels.width() / fractions.width(), pixels.height() / fractions.height())
        .toSize();
}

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
        point = nearestIn({0, 0, 1, 1}, point);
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
    return nearestIn(sceneRect, m_engine.clampPointToImage(scenePoint + origin) - origin);
}

#pragma once

#include <QList>
#include <QPointF>
#include <QRectF>

class IProcessEngine;

/// The place in a rectangle that is nearest to a point.
QPointF nearestIn(const QRectF &rect, QPointF point);

/// Maps points of the stored picture to the scene of the corrected one, and back.
///
/// Stored points are 0 to 1 across the picture. They stay valid when the corrections change.
class PictureMap
{
public:
    explicit PictureMap(const IProcessEngine &engine) : m_engine(engine) {}

    /// Of the corrected picture in pixels, before it is cropped.
    QSizeF wholeSize() const;

    // Empty when the corrections leave no picture
    QList<QPointF> toScene(const QList<QPointF> &stored) const;
    QList<QPointF> toStored(const QList<QPointF> &scenePoints) const;
    /// Also works beside the picture, where `toStored` returns points on its border.
    QList<QPointF> toStoredPlane(const QList<QPointF> &scenePoints) const;

    /// The nearest point of the scene where the picture has pixels.
    QPointF nearestOnPicture(QPointF scenePoint, const QRectF &sceneRect) const;

private:
    const IProcessEngine &m_engine;
};

#pragma once

#include <QList>
#include <QPointF>
#include <QRectF>

class IProcessEngine;

/// Where the places of the stored picture lie in the scene of the corrected one.
///
/// Stored places are 0 to 1 across the picture. They outlast every change of the corrections.
class PictureMap
{
public:
    explicit PictureMap(const IProcessEngine &engine) : m_engine(engine) {}

    /// Of the corrected picture in pixels, without the crop.
    QSizeF wholeSize() const;

    // Empty when no picture can come of the corrections
    QList<QPointF> toScene(const QList<QPointF> &stored) const;
    QList<QPointF> toStored(const QList<QPointF> &scenePoints) const;
    /// The same also beside the picture, where `toStored` answers with its border.
    QList<QPointF> toStoredPlane(const QList<QPointF> &scenePoints) const;

    /// The nearest point of the scene where the picture has pixels.
    QPointF nearestOnPicture(QPointF scenePoint, const QRectF &sceneRect) const;

private:
    const IProcessEngine &m_engine;
};

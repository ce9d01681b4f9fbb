#pragma once

#include <QPointF>

class IProcessEngine;
class IViewInterface;

/// What lies under a point of a view, in both pictures.
struct PicturePoints
{
    QPointF offset; ///< of the point from the view's centre, in pixels of the view
    QPointF before; ///< in pixels of the picture before the corrections
    QPointF after;  ///< in pixels of the corrected picture, as cropped
};

/// Converts between points of a view, pixels of the two pictures, and scroll positions.
class CViewCoordinatesConverter
{
public:
    static PicturePoints getPoints(const IProcessEngine &engine, const IViewInterface &view,
                                   QPointF viewPoint);
    /// Both pictures' points for one in the picture that the view shows.
    static PicturePoints pointsOfScenePoint(const IProcessEngine &engine,
                                            const IViewInterface &view, QPointF scenePoint);

    /// Where the scene of the corrected picture begins: the engine converts points to the picture
    /// before its crop, the scene shows it after.
    static QPointF cropOrigin(const IProcessEngine &engine);

    /// Where to scroll to, 0 to 1 each way, so that a point lies that far from the view's centre.
    static QPointF getPreviewPositionForPoint(const IViewInterface &view, QPointF offset,
                                              QPointF scenePoint);
};

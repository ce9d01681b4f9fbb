#pragma once

#include "cropgeometry.h"

class IProcessEngine;

namespace Crop {

/// The opened picture as the crop tool sees it: corrected, upright, and whole.
///
/// Rectangles are 0 to 1 across it. Nothing here needs a rendering.
class Picture
{
public:
    explicit Picture(IProcessEngine &engine) : m_engine(engine) {}

    /// In pixels.
    QSizeF size() const;
    /// Where the picture has pixels, in a frame of that size.
    QPolygonF outline(QSizeF frame) const;
    /// The largest crop without empty corners.
    QRectF automaticCrop() const;

    // Ratios are width by height.

    /// Of the picture before its corrections.
    double ownRatio() const;
    /// The ratio of the crop.
    double ratio() const;
    bool hasRatio() const;
    void setRatio(double ratio);

    /// In degrees clockwise.
    double angle() const;

    /// From the upright picture to the stored one, and back.
    QRectF toStored(const QRectF &rect) const;
    QRectF toDisplayed(const QRectF &rect) const;

    /// The corners of what a crop shows, 0 to 1 across the stored picture before its corrections.
    QPolygonF contentOf(const QRectF &rect) const;
    /// The crop that shows the same, whatever the corrections have become. It keeps its ratio, and
    /// gets no empty corners if it had none. Empty when there is no such crop.
    QRectF cropOf(const QPolygonF &content) const;

private:
    double turned(double ratio) const;

    IProcessEngine &m_engine;
};

} // namespace Crop

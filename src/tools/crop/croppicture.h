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
    /// Whether a crop has no empty places.
    bool isFilled(const QRectF &crop) const;
    /// What a crop in such a frame has to keep to.
    Rules rules(QSizeF frame, bool inPicture) const;
    /// The largest crop without empty corners.
    QRectF automaticCrop() const;

    // Ratios are width by height.

    /// From a ratio in the displayed picture to the same in the stored one, and back.
    double turned(double ratio) const;
    /// As far as whole pixels allow.
    bool isInRatio(const QRectF &crop, double ratio) const;
    /// Of the picture before its corrections.
    double ownRatio() const;
    /// The ratio of the crop.
    double ratio() const;
    void setRatio(double ratio);
    /// The ratio that the user means by one from the list, which has each shape once: the crop
    /// stays upright or lying, and a square one becomes upright or lying as the picture is. One
    /// that is upright itself, as the user typed it, is taken as it is.
    double ratioLike(const QRectF &crop, double listed) const;
    /// Whether two ratios are the same shape, upright or lying. 0 stands for the picture's own.
    bool isSameShape(double a, double b) const;

    /// In degrees clockwise.
    double angle() const;

    /// From the upright picture to the stored one, and back.
    QRectF toStored(const QRectF &rect) const;
    QRectF toDisplayed(const QRectF &rect) const;

    /// The corners of what a crop shows, 0 to 1 across the stored picture before its corrections.
    /// They are the same, and in the same order, however the picture is turned.
    QPolygonF contentOf(const QRectF &rect) const;
    /// The crop that shows the same, whatever the corrections have become. It keeps its ratio, and
    /// gets no empty places if it had none. Empty when there is no such crop.
    QRectF cropOf(const QPolygonF &content, bool isFilled) const;

private:
    int pointsPerSide() const;

    IProcessEngine &m_engine;
};

} // namespace Crop

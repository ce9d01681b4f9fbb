#include "croppicture.h"

#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "processing/iprocessengine.h"
#include "tools/common/horizoninforce.h"
#include "tools/common/picturemap.h"

#include <algorithm>
#include <cmath>

namespace Crop {

namespace {

// The corrections may bend the picture's border, and a free warp does so within a small part of it.
constexpr int kPointsPerBentSide = 16;
constexpr int kPointsPerWarpedSide = 256;

} // namespace

QSizeF Picture::size() const
{
    return PictureMap(m_engine).wholeSize();
}

QPolygonF Picture::outline(QSizeF frame) const
{
    const QPolygonF border =
        m_engine.mapToCorrectedPoints(borderOf({0, 0, 1, 1}, pointsPerSide()), true, false);
    if (border.isEmpty())
        return QPolygonF({{-1, -1}}); // no place is known to be in the picture
    return QTransform::fromScale(frame.width(), frame.height()).map(border);
}

int Picture::pointsPerSide() const
{
    return m_engine.getCEParameter(CeKeys::GridWarpingActive).AsBool() ? kPointsPerWarpedSide
                                                                       : kPointsPerBentSide;
}

bool Picture::isFilled(const QRectF &crop) const
{
    constexpr double kRepeated = 5e-4; // beside its border the picture still has its colour
    const QPolygonF border =
        m_engine.mapToInputImagePoints(borderOf(crop, pointsPerSide()), true, false);
    return !border.isEmpty() && QRectF(0, 0, 1, 1)
                                    .adjusted(-kRepeated, -kRepeated, kRepeated, kRepeated)
                                    .contains(border.boundingRect());
}

Rules Picture::rules(QSizeF frame, bool inPicture) const
{
    return {frame, inPicture ? outline(frame) : QPolygonF(), ratio(),
            minimumSide(m_engine.originalImageSize())};
}

QRectF Picture::automaticCrop() const
{
    return m_engine.currentAutoCropRect(true);
}

double Picture::turned(double ratio) const
{
    return ratio > 0 && m_engine.currentImageOrientation().isTransposed() ? 1 / ratio : ratio;
}

bool Picture::isInRatio(const QRectF &crop, double ratio) const
{
    const QRectF pixels = toPixels(crop, size());
    return ratio <= 0 || std::abs(pixels.width() - ratio * pixels.height()) <= 1 + ratio;
}

double Picture::ownRatio() const
{
    return turned(CeUtils::aspectRatio(m_engine.originalImageSize()));
}

double Picture::ratio() const
{
    const double ratio = m_engine.getCEParameter(CeKeys::CropRatio).AsDouble();
    return ratio == 0 ? ownRatio() : turned(ratio);
}

void Picture::setRatio(double ratio)
{
    if (ratio != 0)
        m_engine.changeCEPropertyFloat(CeKeys::CropRatio, turned(ratio));
}

double Picture::ratioLike(const QRectF &crop, double listed) const
{
    if (listed < 0)
        return kFree;
    const QRectF pixels = toPixels(crop, size());
    const double present = ratio() > 0 ? ratio() : pixels.width() / pixels.height();
    const double own = ownRatio();
    const double wanted = listed > 0 ? listed : std::max(own, 1 / own);
    const bool isUpright = (isSameShape(present, 1) ? own : present) < 1;
    return isUpright && wanted > 1 ? 1 / wanted : wanted;
}

bool Picture::isSameShape(double a, double b) const
{
    const double first = a == 0 ? ownRatio() : a;
    const double second = b == 0 ? ownRatio() : b;
    // Actions carry ratios as text of six digits.
    const auto isSame = [](double a, double b) { return std::abs(a - b) < 1e-4 * std::abs(b); };
    return isSame(first, second) || (first > 0 && second > 0 && isSame(first, 1 / second));
}

double Picture::angle() const
{
    const double angle = horizonAngle(m_engine);
    return m_engine.currentImageOrientation().isMirrored() ? -angle : angle;
}

QRectF Picture::toStored(const QRectF &rect) const
{
    return m_engine.currentImageOrientation().mapNormalizedRect(rect);
}

QRectF Picture::toDisplayed(const QRectF &rect) const
{
    return m_engine.currentImageOrientation().mapToTarget(rect);
}

QPolygonF Picture::contentOf(const QRectF &rect) const
{
    const ImageOrientation orientation = m_engine.currentImageOrientation();
    const QRectF stored = toStored(rect);
    QList<QPointF> corners{stored.topLeft(), stored.topRight(), stored.bottomRight(),
                           stored.bottomLeft()};
    for (QPointF &corner : corners)
        corner = orientation.mapToTarget(corner);
    return m_engine.mapToInputImagePoints(corners);
}

QRectF Picture::cropOf(const QPolygonF &content, bool isFilled) const
{
    const QPolygonF corners = m_engine.mapToCorrectedPoints(content);
    if (corners.size() != 4)
        return {};
    const QTransform toPixels = QTransform::fromScale(size().width(), size().height());
    const QPolygonF shown = toPixels.map(corners);
    const auto length = [&](int from, int to) { return QLineF(shown[from], shown[to]).length(); };
    QSizeF shape((length(0, 1) + length(2, 3)) / 2, (length(1, 2) + length(3, 0)) / 2);
    if (m_engine.currentImageOrientation().isTransposed())
        shape.transpose();
    if (const double ratio = this->ratio(); ratio > 0) {
        const double height = std::sqrt(shape.width() * shape.height() / ratio);
        shape = {height * ratio, height};
    }
    QRectF crop({}, shape);
    crop.moveCenter((shown[0] + shown[1] + shown[2] + shown[3]) / 4);

    return toPixels.inverted().mapRect(fittingPart(crop, rules(size(), isFilled)));
}

} // namespace Crop

#include "croppicture.h"

#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "processing/iprocessengine.h"

#include <cmath>

namespace Crop {

namespace {

constexpr int kPointsPerSide = 16; // the corrections may bend the picture's border

QList<QPointF> pictureBorder()
{
    QList<QPointF> points;
    const QPolygonF corners(QRectF(0, 0, 1, 1)); // closed
    for (qsizetype side = 0; side < 4; ++side) {
        for (int i = 0; i < kPointsPerSide; ++i)
            points.append(corners[side] +
                          (corners[side + 1] - corners[side]) * i / double(kPointsPerSide));
    }
    return points;
}

double areaOf(const QPolygonF &polygon)
{
    double twice = 0;
    for (qsizetype i = 0; i < polygon.size(); ++i) {
        const QPointF a = polygon[i];
        const QPointF b = polygon[(i + 1) % polygon.size()];
        twice += a.x() * b.y() - b.x() * a.y();
    }
    return std::abs(twice) / 2;
}

} // namespace

QSizeF Picture::size() const
{
    const QSizeF shown = m_engine.getSizeOfProcessedResultImage();
    const QRectF crop = m_engine.getActualCropRect();
    if (crop.isEmpty())
        return shown;
    return QSizeF(shown.width() / crop.width(), shown.height() / crop.height()).toSize();
}

QPolygonF Picture::outline(QSizeF frame) const
{
    static const QList<QPointF> s_border = pictureBorder();
    const QPolygonF border = m_engine.mapToCorrectedPoints(s_border);
    if (border.isEmpty())
        return QPolygonF({{-1, -1}}); // no place is known to be in the picture
    return QTransform::fromScale(frame.width(), frame.height()).map(border);
}

QRectF Picture::automaticCrop() const
{
    return m_engine.currentAutoCropRect(true);
}

double Picture::turned(double ratio) const
{
    return ratio > 0 && m_engine.currentImageOrientation().isTransposed() ? 1 / ratio : ratio;
}

double Picture::ownRatio() const
{
    return turned(CeUtils::aspectRatio(m_engine.originalImageSize()));
}

bool Picture::hasRatio() const
{
    return m_engine.getCEParameter(CeKeys::CropRatio).IsValid();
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

double Picture::angle() const
{
    const double angle = m_engine.getCEParameter(CeKeys::KeystoningHorizon).AsDouble();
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
    return m_engine.mapToInputImagePoints(
        {rect.topLeft(), rect.topRight(), rect.bottomRight(), rect.bottomLeft()});
}

QRectF Picture::cropOf(const QPolygonF &content, const QRectF &before) const
{
    const QPolygonF corners = m_engine.mapToCorrectedPoints(content);
    if (corners.size() != 4)
        return before;
    const QLineF moved(corners.first(), before.topLeft());
    const QLineF alsoMoved(corners[2], before.bottomRight());
    if (moved.length() < 1e-6 && alsoMoved.length() < 1e-6)
        return before;

    const QTransform toPixels = QTransform::fromScale(size().width(), size().height());
    const QPolygonF shown = toPixels.map(corners);
    QSizeF shape = toPixels.mapRect(before).size();
    if (const double ratio = this->ratio(); ratio > 0)
        shape.setWidth(shape.height() * ratio);
    shape *= std::sqrt(areaOf(shown) / (shape.width() * shape.height()));
    QRectF crop({}, shape);
    crop.moveCenter((shown[0] + shown[1] + shown[2] + shown[3]) / 4);

    const Rules rules{size(), outline(size()), ratio(), minimumSide(m_engine.originalImageSize())};
    crop = shrunk(crop, rules);
    return fits(crop, rules) ? toPixels.inverted().mapRect(crop) : automaticCrop();
}

} // namespace Crop

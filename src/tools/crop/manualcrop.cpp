#include "manualcrop.h"

#include <algorithm>
#include <cmath>

namespace Crop {

namespace {

constexpr QRectF kWhole(0, 0, 1, 1);

// Names of values in the saved state
const QString kRect = "lastUsedManualCropRect";
const QString kContent = "manualCropContent";
const QString kIsFilled = "manualCropIsFilled";

// To less than half a pixel, as finding the place of a crop is never exact.
bool isSame(const QRectF &a, const QRectF &b, const Picture &picture)
{
    const QSizeF frame = picture.size();
    const auto isNear = [&](QPointF a, QPointF b) {
        return std::abs(a.x() - b.x()) * frame.width() < 0.5 &&
               std::abs(a.y() - b.y()) * frame.height() < 0.5;
    };
    return isNear(a.topLeft(), b.topLeft()) && isNear(a.bottomRight(), b.bottomRight());
}

bool showsSame(const QPolygonF &a, const QPolygonF &b)
{
    const auto isNear = [](QPointF a, QPointF b) { return (a - b).manhattanLength() < 1e-6; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), isNear);
}

} // namespace

QRectF ManualCrop::rect(const Picture &picture) const
{
    if (!m_rect)
        return kWhole;
    const QRectF chosen = picture.toDisplayed(*m_rect);
    if (showsSame(picture.contentOf(chosen), m_content) &&
        (!m_isFilled || picture.isFilled(chosen)))
        return chosen;
    const QRectF followed = picture.cropOf(m_content, m_isFilled);
    const QRectF found = (followed.isEmpty() ? picture.automaticCrop() : followed) & kWhole;
    return isSame(found, chosen, picture) ? chosen : found;
}

void ManualCrop::setRect(const Picture &picture, const QRectF &rect)
{
    m_rect = picture.toStored(rect & kWhole);
    m_content = picture.contentOf(rect & kWhole);
    m_isFilled = picture.isFilled(rect & kWhole);
}

void ManualCrop::setRatio(const Picture &picture, double ratio, bool inPicture)
{
    const QSizeF frame = picture.size();
    Rules rules = picture.rules(frame, inPicture);
    rules.ratio = ratio;
    setRect(picture, toFractions(refitted(toPixels(rect(picture), frame), rules), frame));
}

bool ManualCrop::isInPicture(const Picture &picture) const
{
    return picture.isFilled(rect(picture));
}

bool ManualCrop::isAutomatic(const Picture &picture) const
{
    return isSame(rect(picture), picture.automaticCrop(), picture);
}

void ManualCrop::save(QVariantMap &state) const
{
    state.insert(kRect, m_rect.value_or(QRectF()));
    state.insert(kContent, m_content);
    state.insert(kIsFilled, m_isFilled);
}

void ManualCrop::restore(const QVariantMap &state)
{
    const QRectF rect = state[kRect].toRectF();
    m_rect = rect.isEmpty() ? std::nullopt : std::optional(rect);
    m_content = state[kContent].value<QPolygonF>();
    m_isFilled = state[kIsFilled].toBool();
}

} // namespace Crop

#include "manualcrop.h"

#include <algorithm>
#include <cmath>

namespace Crop {

namespace {

constexpr QRectF kWhole(0, 0, 1, 1);

// Names of values in the saved state
const QString kRect = "lastUsedManualCropRect";
const QString kBeforeRatio = "manualCropBeforeRatio";
const QString kRatio = "manualCropRatio";
const QString kContent = "manualCropContent";
const QString kIsFilled = "manualCropIsFilled";
const QString kIsInRatio = "manualCropIsInRatio";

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

// Made smaller until it has no empty places, if it can be.
QRectF filled(const Picture &picture, const QRectF &crop, Rules rules)
{
    if (picture.isFilled(toFractions(crop, rules.frame)))
        return crop;
    rules.picture = picture.outline(rules.frame);
    const QRectF part = fittingPart(crop, rules);
    return part.isEmpty() ? crop : part;
}

} // namespace

QRectF ManualCrop::rect(const Picture &picture) const
{
    if (!m_rect)
        return kWhole;
    const QRectF chosen = picture.toDisplayed(*m_rect);
    if (showsSame(picture.contentOf(chosen), m_content) &&
        (!m_isFilled || picture.isFilled(chosen)) &&
        (!m_isInRatio || picture.isInRatio(chosen, picture.turned(m_ratio))))
        return chosen;
    const QRectF followed = picture.cropOf(m_content, m_isFilled);
    const QRectF found = (followed.isEmpty() ? picture.automaticCrop() : followed) & kWhole;
    return isSame(found, chosen, picture) ? chosen : found;
}

void ManualCrop::setRect(const Picture &picture, const QRectF &rect)
{
    place(picture, rect & kWhole, picture.ratio());
    m_beforeRatio = *m_rect;
}

void ManualCrop::place(const Picture &picture, const QRectF &rect, double ratio)
{
    m_rect = picture.toStored(rect);
    m_ratio = picture.turned(ratio);
    m_content = picture.contentOf(rect);
    m_isFilled = picture.isFilled(rect);
    m_isInRatio = picture.isInRatio(rect, ratio);
}

void ManualCrop::setRatio(const Picture &picture, double ratio, bool inPicture)
{
    const QRectF present = rect(picture);
    // Once the crop may have any ratio, or a correction has changed it, that is where others start.
    const bool isTried = ratio > 0 && m_rect && present == picture.toDisplayed(*m_rect);
    const QRectF before = isTried ? picture.toDisplayed(m_beforeRatio) : present;

    Rules rules = picture.rules(picture.size(), inPicture);
    rules.ratio = ratio;
    QRectF crop = refitted(toPixels(before, rules.frame), rules);
    // A part of a pixel beyond the picture doesn't show.
    const QRectF shown = toPixels(present, rules.frame).adjusted(1, 1, -1, -1);
    if (picture.isFilled(toFractions(shown, rules.frame)))
        crop = filled(picture, crop, rules);
    place(picture, toFractions(crop, rules.frame) & kWhole, ratio);
    m_beforeRatio = picture.toStored(before);
}

bool ManualCrop::isRatioNew(const Picture &picture) const
{
    return !qFuzzyCompare(picture.turned(m_ratio), picture.ratio());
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
    state.insert(kBeforeRatio, m_beforeRatio);
    state.insert(kRatio, m_ratio);
    state.insert(kContent, m_content);
    state.insert(kIsFilled, m_isFilled);
    state.insert(kIsInRatio, m_isInRatio);
}

void ManualCrop::restore(const QVariantMap &state)
{
    const QRectF rect = state[kRect].toRectF();
    m_rect = rect.isEmpty() ? std::nullopt : std::optional(rect);
    m_beforeRatio = state[kBeforeRatio].toRectF();
    m_ratio = state[kRatio].toDouble();
    m_content = state[kContent].value<QPolygonF>();
    m_isFilled = state[kIsFilled].toBool();
    m_isInRatio = state[kIsInRatio].toBool();
}

} // namespace Crop

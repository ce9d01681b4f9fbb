#pragma once

#include "croppicture.h"

#include <QVariantMap>

#include <optional>

namespace Crop {

/// A crop that the user placed, kept while another kind is in force.
///
/// It holds on to what it shows, whatever the corrections become: it remembers only what the user
/// chose, so that a correction there and back leaves no trace. Rectangles are 0 to 1 across the
/// corrected picture, as displayed.
class ManualCrop
{
public:
    bool isPlaced() const { return m_rect.has_value(); }
    void reset() { *this = {}; }

    /// Its place in the picture as that is corrected now.
    QRectF rect(const Picture &picture) const;
    void setRect(const Picture &picture, const QRectF &rect);
    /// Ratios that are tried in a row all start from the same crop, or each would shrink the next.
    /// A crop without empty places gets none.
    void setRatio(const Picture &picture, double ratio, bool inPicture);
    /// Whether another one was chosen since, while another crop was in force.
    bool isRatioNew(const Picture &picture) const;

    bool isInPicture(const Picture &picture) const;
    /// Whether the user left it as the automatic one.
    bool isAutomatic(const Picture &picture) const;

    void save(QVariantMap &state) const;
    void restore(const QVariantMap &state);

private:
    void place(const Picture &picture, const QRectF &rect, double ratio);

    // As stored, so that they turn with the picture
    std::optional<QRectF> m_rect;
    QRectF m_beforeRatio;
    double m_ratio = kFree;

    /// What the rectangle showed.
    QPolygonF m_content;
    bool m_isFilled = false;
    bool m_isInRatio = false; ///< not when it was reset to the whole of a turned picture
};

} // namespace Crop

#pragma once

#include "utils/singleton.h"
#include "viewcoordinatesconverter.h"

#include <QList>

#include <optional>

/// Keeps all views on the same place of the picture.
///
/// It remembers the place, not how far each view is scrolled, so that views find it again whatever
/// happens to their size, zoom or picture.
class CPositionController : public Singleton<CPositionController>
{
public:
    void addView(IViewInterface *view) { m_views.append(view); }
    void removeView(IViewInterface *view) { m_views.removeAll(view); }

    /// Remembers what lies at a place of one view. The others will show it at the same place.
    void setPoints(const IViewInterface &view, const PicturePoints &points);
    /// Scrolls the views there.
    void onUpdateViewPosition() const;

private:
    friend class Singleton<CPositionController>;
    CPositionController() = default;

    QList<IViewInterface *> m_views;
    std::optional<PicturePoints> m_points; // their offset in parts of a view's size
};

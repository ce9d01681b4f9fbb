#pragma once

#include "utils/singleton.h"
#include "viewcoordinatesconverter.h"

#include <QList>
#include <QObject>

#include <optional>

class CBaseGraphicsView;

enum class ViewKind {
    Main,
    Follower, ///< takes over the zoom of the main ones
};

/// Knows all views of the picture and keeps them on the same place of it.
///
/// It remembers the place, not how far each view is scrolled, so that views find it again whatever
/// happens to their size, zoom or picture.
class CPositionController : public Singleton<CPositionController>
{
public:
    struct View
    {
        CBaseGraphicsView *view;
        ViewKind kind;
    };

    /// Views are removed when they are destroyed.
    void addView(CBaseGraphicsView *view, ViewKind kind = ViewKind::Main);
    const QList<View> &views() const { return m_views; }

    /// Remembers what lies at a place of one view. The others will show it at the same place.
    void setPoints(const IViewInterface &view, const PicturePoints &points);
    /// Scrolls the views there.
    void onUpdateViewPosition() const;

private:
    struct Place
    {
        QPointF offset; ///< from a view's centre, in parts of its size
        QPointF before; ///< in the picture before the corrections
        QPointF after;  ///< in the corrected picture
    };

    friend class Singleton<CPositionController>;
    CPositionController() = default;

    QList<View> m_views;
    QObject m_connections; // they end with this controller
    std::optional<Place> m_place;
};

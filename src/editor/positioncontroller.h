#pragma once

#include "utils/singleton.h"

#include <QList>
#include <QPointF>

class IViewInterface;
struct PicturePoints;

/// Keeps all views on the same place of the picture.
///
/// It remembers where each view should be scrolled to, as a view whose picture or size is about to
/// change can only follow later.
class CPositionController : public Singleton<CPositionController>
{
public:
    void addView(IViewInterface *view);
    void removeView(const IViewInterface *view);

    /// Works out where the views must be to show the points at the place that they have in one.
    void setPoints(const IViewInterface &source, const PicturePoints &points, double zoomPercent);
    /// Scrolls the views there.
    void onUpdateViewPosition() const;

private:
    friend class Singleton<CPositionController>;
    CPositionController() = default;

    struct Entry
    {
        IViewInterface *view;
        QPointF position{0.5, 0.5};
    };
    QList<Entry> m_entries;
};

#pragma once

#include "abstractwarpgridoptionswidget.h"
#include "keystoningoverlay.h"
#include "warpperspectiveoptions.h"

#include <QVariantMap>

class CWarpGrid;

/// Straightens the lattice by lines that the user draws. They lie on the picture as long as the
/// lattice is in one of the modes for that.
class WarpPerspectiveTool : public QObject
{
    Q_OBJECT

public:
    explicit WarpPerspectiveTool(CWarpGrid *grid);

    void setOptions(WarpPerspectiveOptions *options);
    void setColor(const QColor &color);
    /// Call it when the corrections have changed.
    void followPicture();
    void removeLines();

    /// Empty without lines to draw.
    QVariantMap serialize() const;
    void deserialize(const QVariantMap &state);

signals:
    /// The user did something that can be taken back; the text names it.
    void stepMade(const char *text);

private:
    void onEditModeChanged(AbstractWarpGridOptionsWidget::EditMode mode);
    void updateOptions();
    void apply();

    CWarpGrid *m_grid;
    QColor m_color = Qt::blue;
    QPointer<KeystoningOverlay> m_overlay;
    QPointer<WarpPerspectiveOptions> m_options;
};

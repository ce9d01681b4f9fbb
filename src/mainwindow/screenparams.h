#pragma once

#include <QRect>
#include <QSize>
#include <QString>
#include <QVariantMap>

class QScreen;
class QWidget;

/// Which screen the main window stood on, so that it opens there again.
struct ScreenParams
{
    static ScreenParams ofScreen(const QScreen *screen);
    static ScreenParams fromVariantMap(const QVariantMap &map);
    QVariantMap toVariantMap() const;

    static void saveScreenOf(const QWidget &widget);
    /// Puts the widget into the corner of the screen that resembles the stored one most, unless it
    /// is there already. It never hangs off the edge.
    static void loadSettingsAndMoveWidgetToScreen(QWidget *widget);

    /// The number of the screen that resembles this one most, 0 when there is no likeness.
    qsizetype findAmong(const QList<ScreenParams> &screens) const;

    /// Makes and moves the window so that it lies within the area.
    static QRect fittedInto(const QRect &area, QRect window);

    QString name;
    QSize size;
    QRect geometry;
};

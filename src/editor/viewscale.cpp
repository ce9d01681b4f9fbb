#include "viewscale.h"

#include <QGraphicsScene>
#include <QGraphicsView>

double viewScale(const QGraphicsScene *scene)
{
    const QList<QGraphicsView *> views = scene ? scene->views() : QList<QGraphicsView *>();
    return views.isEmpty() ? 1.0 : views.first()->transform().m11();
}

#pragma once

#include <QFont>

class QPainter;

/// A small text on a dark plate, which can be read on every picture.
namespace TextBadge {

QFont font();
void paint(QPainter &painter, const QRectF &rect, const QString &text);

} // namespace TextBadge

#pragma once

#include <QList>
#include <QString>

class QFontMetrics;

/// A part of a path as it is shown, and the real path up to it.
struct PathSegment
{
    QString text;
    QString path;
};

/// What stands between two segments.
QString separatorBefore(const QList<PathSegment> &segments, int index);
int widthOf(const QList<PathSegment> &segments, const QFontMetrics &metrics);

/// The parts of an absolute path; the root is one of them.
QList<PathSegment> splitPath(const QString &path);

/// Shortens the segments until they fit: the names of the parent folders first, the longest most,
/// then whole folders in the middle, and the last name only when nothing else is left.
QList<PathSegment> elidePath(QList<PathSegment> segments, int width, const QFontMetrics &metrics);

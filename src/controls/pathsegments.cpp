#include "pathsegments.h"

#include <QFontMetrics>

#include <algorithm>

namespace {

constexpr int kShortestName = 30;
const QString kEllipsis = QStringLiteral("\u2026");

QList<PathSegment> withShortParents(QList<PathSegment> segments, int longestName,
                                    const QFontMetrics &metrics)
{
    for (int i = 0; i < segments.size() - 1; ++i)
        segments[i].text = metrics.elidedText(segments[i].text, Qt::ElideMiddle, longestName);
    return segments;
}

} // namespace

QString separatorBefore(const QList<PathSegment> &segments, int index)
{
    if (index == 0)
        return {};
    return segments[index - 1].text == "/" ? " " : " / ";
}

int widthOf(const QList<PathSegment> &segments, const QFontMetrics &metrics)
{
    int width = 0;
    for (int i = 0; i < segments.size(); ++i)
        width += metrics.horizontalAdvance(separatorBefore(segments, i)) +
                 metrics.horizontalAdvance(segments[i].text);
    return width;
}

QList<PathSegment> splitPath(const QString &path)
{
    QList<PathSegment> segments;
    if (path.startsWith('/'))
        segments.append(PathSegment{"/", "/"});
    for (const QString &name : path.split('/', Qt::SkipEmptyParts)) {
        const QString parent = segments.isEmpty() ? QString() : segments.last().path;
        const QString slash = parent.isEmpty() || parent.endsWith('/') ? "" : "/";
        segments.append({name, parent + slash + name});
    }
    return segments;
}

QList<PathSegment> elidePath(QList<PathSegment> segments, int width, const QFontMetrics &metrics)
{
    const auto fits = [&] { return widthOf(segments, metrics) <= width; };
    if (segments.isEmpty() || fits())
        return segments;

    // Finds the longest name that all parents may have, by bisection.
    const QList<PathSegment> whole = segments;
    int shortest = kShortestName;
    int tooLong = std::max(width, kShortestName + 1);
    segments = withShortParents(whole, shortest, metrics);
    while (fits() && tooLong - shortest > 1) {
        const int middle = (shortest + tooLong) / 2;
        const QList<PathSegment> attempt = withShortParents(whole, middle, metrics);
        if (widthOf(attempt, metrics) <= width) {
            segments = attempt;
            shortest = middle;
        } else {
            tooLong = middle;
        }
    }

    // One ellipsis stands for all hidden folders, and leads to the innermost of them.
    qsizetype hidden = segments.size() / 2;
    if (segments.size() > 3 && !fits())
        segments[hidden].text = kEllipsis;
    while (segments.size() > 3 && !fits()) {
        const qsizetype foldersBefore = hidden - 1;
        const qsizetype foldersAfter = segments.size() - 2 - hidden;
        if (foldersBefore >= foldersAfter) {
            segments.removeAt(--hidden);
        } else {
            segments[hidden].path = segments[hidden + 1].path;
            segments.removeAt(hidden + 1);
        }
    }

    if (const int excess = widthOf(segments, metrics) - width; excess > 0) {
        QString &name = segments.last().text;
        const int room = std::max(kShortestName, metrics.horizontalAdvance(name) - excess);
        name = metrics.elidedText(name, Qt::ElideMiddle, room);
    }
    return segments;
}

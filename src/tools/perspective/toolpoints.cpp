#include "toolpoints.h"

#include "bridge/keystoningpoints.h"

#include <QTransform>

#include <algorithm>
#include <array>

namespace Keystoning {

namespace {

template <size_t N>
std::array<double, N> toArray(const ToolPoints &points)
{
    std::array<double, N> array;
    for (size_t i = 0; i < N / 2; ++i) {
        array[2 * i] = points[i].x();
        array[2 * i + 1] = points[i].y();
    }
    return array;
}

template <size_t N>
ToolPoints toPoints(const std::array<double, N> &array)
{
    ToolPoints points;
    for (size_t i = 0; i < N; i += 2)
        points.append({array[i], array[i + 1]});
    return points;
}

QPointF inPicture(QPointF point)
{
    return {std::clamp(point.x(), 0.0, 1.0), std::clamp(point.y(), 0.0, 1.0)};
}

// Converts the points as displayed: that decides which lines are plumb, and how two lines alone
// change the others.
template <size_t From, size_t To, typename Convert>
ToolPoints convert(ToolPoints points, Mode tool, const PictureShape &picture, Convert convert)
{
    if (points.size() != From / 2 || picture.size.isEmpty())
        return {};
    const ImageOrientation orientation = picture.orientation;
    for (QPointF &point : points)
        point = orientation.mapToTarget(inPicture(point));
    const QSize seen = orientation.isTransposed() ? picture.size.transposed() : picture.size;
    std::array<double, To> result;
    if (!convert(toArray<From>(points), seen.width(), seen.height(),
                 toJuvKeystoningMode(turned(tool, orientation)), result))
        return {};
    points = toPoints(result);
    for (QPointF &point : points)
        point = inPicture(orientation.mapNormalizedPoint(point));
    return points;
}

ToolPoints inPixels(ToolPoints points, QSize size)
{
    for (QPointF &point : points)
        point = {point.x() * size.width(), point.y() * size.height()};
    return points;
}

} // namespace

ToolPoints orderedEightPoints(const ToolPoints &lines, QSize pictureSize)
{
    if (lines.size() != 8)
        return {};
    const ToolPoints ordered = CeUtils::normolizeKeystoningPoints(
        CeUtils::orderKeystoningPoints(inPixels(lines, pictureSize)), pictureSize);
    ToolPoints points;
    for (const int index : {2, 3, 0, 1, 7, 6, 5, 4})
        points.append(inPicture(ordered[index])); // lines that were found can end just outside
    return points;
}

ToolPoints turnedPoints(const ToolPoints &points, double degrees, QSize pictureSize)
{
    if (degrees == 0)
        return points;
    const QTransform turn = QTransform::fromTranslate(-0.5, -0.5) *
                            QTransform::fromScale(pictureSize.width(), pictureSize.height()) *
                            QTransform().rotate(degrees);
    const QTransform back =
        QTransform::fromScale(1.0 / pictureSize.width(), 1.0 / pictureSize.height()) *
        QTransform::fromTranslate(0.5, 0.5);
    ToolPoints result;
    for (const QPointF &point : points)
        result.append(inPicture((turn * back).map(point)));
    return result;
}

ToolPoints inEngineOrder(const ToolPoints &points, Mode tool)
{
    return tool == Mode::HorizontalLines ? ToolPoints{points[0], points[3], points[2], points[1]}
                                         : points;
}

ToolPoints convert8PointsTo4Points(const ToolPoints &eight, Mode tool, const PictureShape &picture)
{
    const ToolPoints corners = convert<16, 8>(eight, tool, picture, Juv::Convert8To4Points);
    return corners.isEmpty()
               ? corners
               : CeUtils::normolizeKeystoningPoints(
                     CeUtils::orderKeystoningPoints(inPixels(corners, picture.size)), picture.size);
}

ToolPoints convert4PointsTo8Points(const ToolPoints &four, Mode tool, const PictureShape &picture)
{
    if (four.size() != 4)
        return {};
    const ToolPoints lines =
        convert<8, 16>(inEngineOrder(four, tool), tool, picture, Juv::Convert4To8Points);
    ToolPoints eight = lines.isEmpty() ? lines : orderedEightPoints(lines, picture.size);
    if (eight.isEmpty())
        return {};
    // What the user drew stays as it is.
    if (tool == Mode::VerticalLines)
        std::copy(four.begin(), four.end(), eight.begin());
    else if (tool == Mode::HorizontalLines)
        std::tie(eight[7], eight[5], eight[4], eight[6]) =
            std::tie(four[0], four[1], four[2], four[3]);
    return eight;
}

} // namespace Keystoning

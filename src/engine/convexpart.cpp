#include "convexpart.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>

namespace Juv {

namespace {

constexpr double kFlat = 0.01; // pixels, less than single precision can tell

/// One side of a straight line.
struct HalfPlane
{
    PointD inwards;
    double start = 0.0;

    /// To the right of the way from one place to another.
    static HalfPlane along(PointD from, PointD to)
    {
        const double length = std::hypot(to.x - from.x, to.y - from.y);
        HalfPlane half{{(from.y - to.y) / length, (to.x - from.x) / length}};
        half.start = half.depthOf(from);
        return half;
    }
    double depthOf(PointD point) const { return inwards.x * point.x + inwards.y * point.y - start; }
};

std::vector<PointD> cut(const std::vector<PointD> &area, const HalfPlane &kept)
{
    std::vector<PointD> rest;
    for (size_t i = 0; i < area.size(); ++i) {
        const PointD from = area[i];
        const PointD to = area[(i + 1) % area.size()];
        const double start = kept.depthOf(from);
        const double end = kept.depthOf(to);
        if (start >= 0)
            rest.push_back(from);
        if ((start < 0) != (end < 0)) {
            const double part = start / (start - end);
            rest.push_back({from.x + part * (to.x - from.x), from.y + part * (to.y - from.y)});
        }
    }
    return rest;
}

} // namespace

std::vector<PointD> ConvexPart(const std::vector<PointD> &outline)
{
    std::vector<cv::Point2f> points;
    for (const PointD point : outline)
        points.emplace_back(float(point.x), float(point.y));
    std::vector<int> corners;
    cv::convexHull(points, corners);
    std::sort(corners.begin(), corners.end());

    std::vector<PointD> area;
    for (const int corner : corners)
        area.push_back(outline[corner]);
    for (size_t i = 0; i < corners.size(); ++i) {
        const bool isLast = i + 1 == corners.size();
        const int from = corners[i];
        const int to = isLast ? corners[0] + int(outline.size()) : corners[i + 1];
        HalfPlane half = HalfPlane::along(outline[from], outline[to % outline.size()]);
        double deepest = 0;
        for (int place = from + 1; place < to; ++place)
            deepest = std::max(deepest, half.depthOf(outline[place % outline.size()]));
        half.start += deepest;
        if (deepest > kFlat)
            area = cut(area, half);
    }
    return area.empty() ? outline : area;
}

} // namespace Juv

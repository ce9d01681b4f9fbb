#include "largestrectangle.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace Juv {

namespace {

constexpr int kSteps = 36;             // of the searches; each cuts the range to 0.62 or less
constexpr double kPullToMiddle = 1e-3; // decides between equals without costing size

struct Edge
{
    double left;
    double right;
    double yAtLeft;
    double slope;
    bool isTop;
};

struct Height
{
    double top;
    double bottom;
    double free() const { return bottom - top; }
};

struct Maximum
{
    double place;
    double value;
};

/// Of a function with one hill, which may end in a cliff: the place is on its safe side.
Maximum maximumOf(const std::function<double(double)> &function, double low, double high)
{
    constexpr double kGolden = 0.6180339887498949;
    double a = high - kGolden * (high - low);
    double b = low + kGolden * (high - low);
    double atA = function(a);
    double atB = function(b);
    for (int step = 0; step < kSteps; ++step) {
        if (atA < atB) {
            low = a;
            a = b;
            atA = atB;
            b = low + kGolden * (high - low);
            atB = function(b);
        } else {
            high = b;
            b = a;
            atB = atA;
            a = high - kGolden * (high - low);
            atA = function(a);
        }
    }
    return atA > atB ? Maximum{a, atA} : Maximum{b, atB};
}

class Area
{
public:
    Area(const std::vector<PointD> &outline, const RectD &frame) : m_frame(frame)
    {
        for (size_t i = 0; i < outline.size(); ++i) {
            const PointD from = outline[i];
            const PointD to = outline[(i + 1) % outline.size()];
            m_left = std::min(m_left, from.x);
            m_right = std::max(m_right, from.x);
            if (from.x == to.x)
                continue;
            const PointD start = from.x < to.x ? from : to;
            const double slope = (to.y - from.y) / (to.x - from.x);
            m_edges.push_back({start.x, std::max(from.x, to.x), start.y, slope, from.x < to.x});
        }
        m_left = std::max(m_left, frame.x);
        m_right = std::min(m_right, frame.x + frame.width);
    }

    double left() const { return m_left; }
    double right() const { return m_right; }

    // What is free all the way between two verticals.
    Height between(double left, double right) const
    {
        Height height{m_frame.y, m_frame.y + m_frame.height};
        for (const Edge &edge : m_edges) {
            if (edge.right < left || edge.left > right)
                continue;
            const double from = std::max(left, edge.left) - edge.left;
            const double to = std::min(right, edge.right) - edge.left;
            const double y1 = edge.yAtLeft + edge.slope * from;
            const double y2 = edge.yAtLeft + edge.slope * to;
            if (edge.isTop)
                height.top = std::max({height.top, y1, y2});
            else
                height.bottom = std::min({height.bottom, y1, y2});
        }
        return height;
    }

private:
    RectD m_frame;
    std::vector<Edge> m_edges;
    double m_left = HUGE_VAL;
    double m_right = -HUGE_VAL;
};

// The width of the best rectangle around a vertical, and how good it is.
Maximum bestWidth(const Area &area, double ratio, double middle)
{
    const double widest = 2 * std::min(middle - area.left(), area.right() - middle);
    const auto free = [&](double width) {
        return area.between(middle - width / 2, middle + width / 2).free();
    };
    if (ratio <= 0) {
        const auto size = [&](double width) {
            const double height = free(width);
            return height > 0 ? std::sqrt(width * height) : height;
        };
        return maximumOf(size, 0, widest);
    }
    if (free(widest) * ratio >= widest)
        return {widest, widest};
    double fits = 0;
    double fails = widest;
    for (int step = 0; step < kSteps; ++step) {
        const double width = (fits + fails) / 2;
        (free(width) * ratio >= width ? fits : fails) = width;
    }
    return {fits, fits};
}

} // namespace

RectD LargestRectangle(const std::vector<PointD> &outline, double ratio, PointD middle,
                       const RectD &frame)
{
    const Area area(outline, frame);
    const double extent = area.right() - area.left();
    const auto size = [&](double x) {
        const double offset = (x - middle.x) / extent;
        return bestWidth(area, ratio, x).value - kPullToMiddle * extent * offset * offset;
    };
    const double x = maximumOf(size, area.left(), area.right()).place;
    const double width = bestWidth(area, ratio, x).place;
    const Height free = area.between(x - width / 2, x + width / 2);
    const double height = ratio > 0 ? std::min(width / ratio, free.free()) : free.free();
    const double lowest = std::max(free.top, free.bottom - height);
    return {x - width / 2, std::clamp(middle.y - height / 2, free.top, lowest), width, height};
}

} // namespace Juv

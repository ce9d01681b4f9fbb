#include "largestrectangle.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace Juv {

namespace {

constexpr int kSteps = 45; // of the searches; each cuts the range to 0.62
// What a rectangle at the very edge loses against one in the middle is a quarter of this. With
// less, those that are almost as large take turns while the outline changes, and the crop jumps.
constexpr double kPullToMiddle = 0.2;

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
            m_top = std::min(m_top, from.y);
            m_bottom = std::max(m_bottom, from.y);
            if (from.x == to.x)
                continue;
            const PointD start = from.x < to.x ? from : to;
            const double slope = (to.y - from.y) / (to.x - from.x);
            m_edges.push_back({start.x, std::max(from.x, to.x), start.y, slope, from.x < to.x});
        }
        m_left = std::max(m_left, frame.x);
        m_right = std::min(m_right, frame.x + frame.width);
        m_top = std::max(m_top, frame.y);
        m_bottom = std::min(m_bottom, frame.y + frame.height);
    }

    double left() const { return m_left; }
    double right() const { return m_right; }
    double width() const { return m_right - m_left; }
    double height() const { return m_bottom - m_top; }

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
    double m_top = HUGE_VAL;
    double m_bottom = -HUGE_VAL;
};

class Search
{
public:
    Search(const Area &area, double ratio, PointD middle)
        : m_area(area), m_ratio(ratio), m_middle(middle)
    {
    }

    RectD best() const
    {
        const auto worth = [this](double x) { return bestWidth(x).value; };
        const double x = maximumOf(worth, m_area.left(), m_area.right()).place;
        return around(x, bestWidth(x).place);
    }

private:
    // Of all that are as wide around a vertical, the one nearest to the middle. Its height is
    // negative when there is none.
    RectD around(double x, double width) const
    {
        const Height free = m_area.between(x - width / 2, x + width / 2);
        const double height = m_ratio > 0 ? width / m_ratio : free.free();
        if (height > free.free())
            return {x - width / 2, free.top, width, free.free() - height};
        return {x - width / 2, std::clamp(m_middle.y - height / 2, free.top, free.bottom - height),
                width, height};
    }

    Maximum bestWidth(double x) const
    {
        const auto worth = [&](double width) {
            const RectD rect = around(x, width);
            if (rect.height <= 0)
                return rect.height;
            const double across = (x - m_middle.x) / m_area.width();
            const double down = (rect.y + rect.height / 2 - m_middle.y) / m_area.height();
            return std::sqrt(width * rect.height) *
                   (1 - kPullToMiddle * (across * across + down * down));
        };
        return maximumOf(worth, 0, 2 * std::min(x - m_area.left(), m_area.right() - x));
    }

    const Area &m_area;
    const double m_ratio;
    const PointD m_middle;
};

} // namespace

RectD LargestRectangle(const std::vector<PointD> &outline, double ratio, PointD middle,
                       const RectD &frame)
{
    return Search(Area(outline, frame), ratio, middle).best();
}

} // namespace Juv

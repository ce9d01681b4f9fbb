#include "largestrectangle.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Juv {

namespace {

// Each step of a search cuts its range to 0.62.
constexpr int kSteps = 28;
constexpr int kRoughSteps = 16;
// Both ends of a photograph that was tilted much are worth about the same. This is enough to choose
// one, and to keep the crop from jumping to the other while the outline changes.
constexpr double kPullToFocus = 5;
// From the middle of the photograph: sqrt(2 / pull) - 1 / 2. Up to there a rectangle always gains
// more by growing than it loses by moving off the focus, so that nothing is cropped in vain.
constexpr double kFarthestFocus = 0.13;
// A third of the area is worth a tenth of the photograph's height at the top: a tower that would
// leave no room for its house is cut off. At full strength almost at once, so that one that is only
// a little too high isn't.
constexpr double kPullToTop = 5;
constexpr double kSoon = 0.01;
constexpr double kRoomAboveTop = 0.02;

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
template <typename Function>
Maximum maximumOf(const Function &function, double low, double high, int steps = kSteps)
{
    constexpr double kGolden = 0.6180339887498949;
    double a = high - kGolden * (high - low);
    double b = low + kGolden * (high - low);
    double atA = function(a);
    double atB = function(b);
    for (int step = 0; step < steps; ++step) {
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
        const Bounds bounds(outline);
        m_left = std::max(bounds.left, frame.x);
        m_right = std::min(bounds.right, frame.x + frame.width);
        for (size_t i = 0; i < outline.size(); ++i) {
            const PointD from = outline[i];
            const PointD to = outline[(i + 1) % outline.size()];
            if (from.x == to.x)
                continue;
            const PointD start = from.x < to.x ? from : to;
            const double slope = (to.y - from.y) / (to.x - from.x);
            m_edges.push_back({start.x, std::max(from.x, to.x), start.y, slope, from.x < to.x});
        }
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
    double m_left;
    double m_right;
};

// What a rectangle shows of the photograph. Called some ten thousand times for each crop.
struct View
{
    double area;
    PointD middle;
};

View viewOf(const RectD &rect, const Matrix3 &toPhotograph)
{
    const Matrix3 &m = toPhotograph;
    const double x = rect.x + rect.width / 2;
    const double y = rect.y + rect.height / 2;
    const double depth = m[6] * x + m[7] * y + m[8];
    const double across = (m[0] * x + m[1] * y + m[2]) / depth;
    const double down = (m[3] * x + m[4] * y + m[5]) / depth;
    // The determinant over the depths of three corners gives a triangle's area; two make the whole.
    const double determinant = m[0] * (m[4] * m[8] - m[5] * m[7]) -
                               m[1] * (m[3] * m[8] - m[5] * m[6]) +
                               m[2] * (m[3] * m[7] - m[4] * m[6]);
    const double toRight = m[6] * rect.width / 2;
    const double toBottom = m[7] * rect.height / 2;
    const double depths = (depth * depth - (toRight + toBottom) * (toRight + toBottom)) *
                          (depth * depth - (toRight - toBottom) * (toRight - toBottom));
    return {std::abs(determinant) * rect.width * rect.height * depth / depths, {across, down}};
}

class Search
{
public:
    Search(const Area &area, double ratio, const PlaneMap &fromPhotograph, const Subject &subject)
        : m_area(area),
          m_ratio(ratio),
          m_toPhotograph(fromPhotograph.matrixBack()),
          m_focus{std::clamp(subject.middle.x, -kFarthestFocus, kFarthestFocus),
                  std::clamp(subject.middle.y, -kFarthestFocus, kFarthestFocus)},
          m_up(subject.up),
          m_top(subject.up.x * subject.top.x + subject.up.y * subject.top.y + kRoomAboveTop)
    {
        for (int i = 0; i < 3; ++i)
            m_toHeight[i] = m_up.x * m_toPhotograph[i] + m_up.y * m_toPhotograph[3 + i];
    }

    RectD best() const
    {
        const auto worth = [this](double x) { return bestWidth(x).value; };
        const double x = maximumOf(worth, m_area.left(), m_area.right()).place;
        return around(x, bestWidth(x).place);
    }

private:
    double worthOf(const RectD &rect) const
    {
        const View view = viewOf(rect, m_toPhotograph);
        const double across = view.middle.x - m_focus.x;
        const double down = view.middle.y - m_focus.y;
        const double cut = cutOffTop(rect);
        const double lossAtTop = std::sqrt(cut * cut + kSoon * kSoon) - kSoon;
        return view.area /
               (1 + kPullToFocus * (across * across + down * down) + kPullToTop * lossAtTop);
    }

    // Measured at the middle of the side that is shown above, in heights of the photograph.
    double cutOffTop(const RectD &rect) const
    {
        const Matrix3 &m = m_toPhotograph;
        const double x = rect.x + (1 + m_up.x) * rect.width / 2;
        const double y = rect.y + (1 + m_up.y) * rect.height / 2;
        const double side =
            (m_toHeight[0] * x + m_toHeight[1] * y + m_toHeight[2]) / (m[6] * x + m[7] * y + m[8]);
        return std::max(0.0, m_top - side);
    }

    // The best of all that are as wide around a vertical. Its height is negative when there is
    // none.
    RectD around(double x, double width) const
    {
        const Height free = m_area.between(x - width / 2, x + width / 2);
        const double height = m_ratio > 0 ? width / m_ratio : free.free();
        const auto at = [&](double top) { return RectD{x - width / 2, top, width, height}; };
        if (height > free.free())
            return {x - width / 2, free.top, width, free.free() - height};
        if (height == free.free())
            return at(free.top);
        const auto worth = [&](double top) { return worthOf(at(top)); };
        return at(maximumOf(worth, free.top, free.bottom - height, kRoughSteps).place);
    }

    Maximum bestWidth(double x) const
    {
        const auto worth = [&](double width) {
            const RectD rect = around(x, width);
            return rect.height <= 0 ? rect.height : worthOf(rect);
        };
        return maximumOf(worth, 0, 2 * std::min(x - m_area.left(), m_area.right() - x));
    }

    const Area &m_area;
    const double m_ratio;
    const Matrix3 m_toPhotograph;
    const PointD m_focus;
    const PointD m_up;
    const double m_top; // how high above the photograph's middle, with some room
    std::array<double, 3> m_toHeight;
};

} // namespace

RectD LargestRectangle(const std::vector<PointD> &outline, double ratio,
                       const PlaneMap &fromPhotograph, const Subject &subject, const RectD &frame)
{
    return Search(Area(outline, frame), ratio, fromPhotograph, subject).best();
}

double PartShown(const RectD &rect, const PlaneMap &fromPhotograph)
{
    return viewOf(rect, fromPhotograph.matrixBack()).area;
}

} // namespace Juv

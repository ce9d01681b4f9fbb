#pragma once

#include <algorithm>

namespace Juv {

struct Size
{
    int width = 0;
    int height = 0;

    bool IsEmpty() const { return width <= 0 || height <= 0; }
    bool operator==(const Size &) const = default;
};

struct Rect
{
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    bool IsEmpty() const { return width <= 0 || height <= 0; }
    bool operator==(const Rect &) const = default;

    /// Shrinks to the part that both share; all zero when there is none.
    void Intersect(const Rect &other)
    {
        const int left = std::max(x, other.x);
        const int top = std::max(y, other.y);
        const int right = std::min(x + width, other.x + other.width);
        const int bottom = std::min(y + height, other.y + other.height);
        *this = right > left && bottom > top ? Rect{left, top, right - left, bottom - top} : Rect{};
    }
};

namespace Details {
struct PointTag;
struct VectorTag;
} // namespace Details

/// Two coordinates; the tag keeps places and displacements apart.
template <typename T, typename Tag>
struct VecBase2D_T
{
    T x = 0;
    T y = 0;

    bool operator==(const VecBase2D_T &) const = default;
};

using PointF = VecBase2D_T<float, Details::PointTag>;
using VectorF = VecBase2D_T<float, Details::VectorTag>;

} // namespace Juv

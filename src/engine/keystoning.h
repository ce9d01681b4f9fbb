#pragma once

#include <array>
#include <vector>

namespace Juv {

/// Which lines the four points of a perspective tool mean.
enum class KeystoningMode {
    FourLines = 0,
    Rectangle = 1,
    HorizontalLines = 2,
    VerticalLines = 3,
};

/// The tools by the numbers that `IsPointsConfigurationValid` knows.
enum class KeystoningTool {
    Rectangle = 0,
    Parallel = 1,
    FourLines = 2,
};

/// From the points of one tool to those of another with the same effect. Points are x0, y0, x1, y1
/// ..., 0 to 1 across the picture. Four points are the corners of a rectangle in turn, or the ends
/// of two lines; eight points are the ends of four lines.
bool Convert4To8Points(const std::array<double, 8> &points, int width, int height,
                       KeystoningMode mode, std::array<double, 16> &result);
bool Convert8To4Points(const std::array<double, 16> &points, int width, int height,
                       KeystoningMode mode, std::array<double, 8> &result);

/// Whether these points, given in pixels, can be straightened. Takes microseconds.
bool IsPointsConfigurationValid(KeystoningTool tool, const std::vector<double> &points, int width,
                                int height);

} // namespace Juv

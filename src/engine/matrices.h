#pragma once

#include "points.h"

#include <opencv2/core.hpp>

#include <algorithm>

namespace Juv {

// Arithmetic with matrices is left to OpenCV; what outlasts it is kept plain.

inline Matrix3 Plain(const cv::Matx33d &matrix)
{
    Matrix3 plain;
    std::copy_n(matrix.val, plain.size(), plain.begin());
    return plain;
}

inline cv::Matx33d Scaling(double x, double y)
{
    return {x, 0, 0, 0, y, 0, 0, 0, 1};
}

inline cv::Matx33d Moving(double x, double y)
{
    return {1, 0, x, 0, 1, y, 0, 0, 1};
}

} // namespace Juv

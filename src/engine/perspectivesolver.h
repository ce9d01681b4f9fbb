#pragma once

#include "keystoning.h"
#include "points.h"

#include <optional>
#include <vector>

namespace Juv {

/// A camera turned upright, as a matrix from pixels before to pixels after.
///
/// The middle of the picture stays where it is and keeps its size; a picture never comes out
/// mirrored or on its side.
struct PerspectiveSolution
{
    bool valid = true; ///< otherwise the points can't be straightened, and the matrix is neutral
    Matrix3 matrix = kIdentity3;
};

/// Makes marked lines plumb and level.
///
/// No points at all are neutral. Points are in pixels of the picture. Without a focal length, in
/// the same pixels, it is judged from the lines; only the proportions depend on it. Sideways means
/// that the picture is shown turned by a quarter: which way is up decides what two lines alone do
/// to the others.
PerspectiveSolution SolvePerspective(KeystoningTool tool, const std::vector<PointD> &points,
                                     Size picture, std::optional<double> focalLength = {},
                                     bool sideways = false);

/// Two lines square to the two given ones. All four together in the tool `FourLines` do what the
/// given ones do alone in `Parallel`. Empty when those are no use.
std::vector<PointD> NeutralLines(const std::vector<PointD> &parallel, Size picture);

} // namespace Juv

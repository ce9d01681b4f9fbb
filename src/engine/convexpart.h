#pragma once

#include "points.h"

#include <vector>

namespace Juv {

/// What is left of an area when all its bays are cut off in straight lines. It changes smoothly
/// with the outline, which runs clockwise, and is the same for a convex one. Returns the outline
/// itself when nothing would be left.
std::vector<PointD> ConvexPart(const std::vector<PointD> &outline);

} // namespace Juv

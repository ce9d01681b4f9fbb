#pragma once

#include "points.h"

#include <vector>

namespace Juv {

/// What is left of an area when all its bays are cut off in straight lines. It changes smoothly
/// with the outline, which runs clockwise, and is the same for a convex one. The outline comes back
/// where bays would leave nothing.
std::vector<PointD> ConvexPart(const std::vector<PointD> &outline);

} // namespace Juv

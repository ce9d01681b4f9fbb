#include "linetrend.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Juv {

namespace {

// Lengths are in units of the picture's longer side, misses are sines of angles.
constexpr size_t kVoters = 50;
constexpr double kRoughMiss = 0.026;
constexpr double kFineMiss = 0.009;
constexpr double kMostTurned = 0.85; // cosine
constexpr double kNearestMeeting = 0.8;
constexpr double kCornerGap = 0.01;

constexpr double kMostLeaning = 0.26; // sine
constexpr double kManyLevel = 0.8;
constexpr double kClearHorizon = 0.4;
constexpr double kNearlyLevel = 0.09; // sine

// When lines taper, like those of a tower, each side needs another correction. When more than the
// first share of the lines disagrees, these begin to count; from the second share on, they count as
// much as the others.
constexpr double kFewDisagree = 0.2;
constexpr double kManyDisagree = 0.4;
constexpr double kWidestTaper = 0.2; // sine
constexpr double kMostOpposed = 1.5; // lines that want more of the opposite are something else

// A line segment, measured as trends are.
struct Edge
{
    cv::Vec3d line;
    cv::Vec2d middle;
    cv::Vec2d direction;
    double length = 0;
};

// Edges that agree, and what they point at.
struct Party
{
    cv::Vec3d target;
    std::vector<Edge> edges;
};

double cross(const cv::Vec2d &a, const cv::Vec2d &b)
{
    return a[0] * b[1] - a[1] * b[0];
}

// The same lean in the middle of the picture, with a part of the convergence.
cv::Vec3d weakened(const cv::Vec3d &target, double part)
{
    return {target[0], target[1], part * target[2]};
}

cv::Vec2d wayTo(const cv::Vec3d &target, const cv::Vec2d &from)
{
    return {target[0] - target[2] * from[0], target[1] - target[2] * from[1]};
}

// Positive when the edge has to turn clockwise to point at the target, or away from it.
double signedMiss(const Edge &edge, const cv::Vec3d &target)
{
    const cv::Vec2d way = wayTo(target, edge.middle);
    const double miss = cross(edge.direction, way) / std::max(cv::norm(way), 1e-9);
    return edge.direction.dot(way) < 0 ? -miss : miss;
}

double missOf(const Edge &edge, const cv::Vec3d &target)
{
    return std::abs(signedMiss(edge, target));
}

// Those within 45 degrees of the axis, the longest first.
std::vector<Edge> edgesNear(Axis axis, const std::vector<LineSegment> &lines, Size picture)
{
    const double unit = std::max(picture.width, picture.height);
    const auto local = [&](PointD point) {
        return cv::Vec3d((point.x - picture.width / 2.0) / unit,
                         (point.y - picture.height / 2.0) / unit, 1);
    };
    std::vector<Edge> edges;
    for (const LineSegment &line : lines) {
        const cv::Vec3d from = local(line.from);
        const cv::Vec3d to = local(line.to);
        const cv::Vec2d run(to[0] - from[0], to[1] - from[1]);
        const double length = cv::norm(run);
        if (std::abs(run[axis]) > std::abs(run[1 - axis]))
            edges.push_back({from.cross(to) / length,
                             {(from[0] + to[0]) / 2, (from[1] + to[1]) / 2},
                             run / length,
                             length});
    }
    std::stable_sort(edges.begin(), edges.end(),
                     [](const Edge &a, const Edge &b) { return a.length > b.length; });
    return edges;
}

double supportFor(const cv::Vec3d &target, const std::vector<Edge> &edges)
{
    double sum = 0;
    for (const Edge &edge : edges) {
        const double miss = missOf(edge, target) / kRoughMiss;
        sum += edge.length * std::max(0.0, 1 - miss * miss);
    }
    return sum;
}

// Each pair of the longest edges votes for where it meets, and each edge for its direction.
cv::Vec3d vote(const std::vector<Edge> &edges, Axis axis)
{
    cv::Vec3d best(axis == kLevel, axis == kPlumb, 0);
    double bestSupport = supportFor(best, edges);
    const size_t voters = std::min(edges.size(), kVoters);
    for (size_t i = 0; i < voters; ++i) {
        for (size_t j = 0; j <= i; ++j) {
            const cv::Vec3d meeting =
                i == j ? cv::Vec3d(edges[i].direction[0], edges[i].direction[1], 0)
                       : edges[i].line.cross(edges[j].line);
            const double distance = std::hypot(meeting[0], meeting[1]);
            const double upright = std::abs(meeting[axis]) / std::max(distance, 1e-9);
            if (upright < kMostTurned || distance < kNearestMeeting * std::abs(meeting[2]))
                continue;
            const cv::Vec3d target = meeting / distance;
            const double support = supportFor(target, edges) * upright * upright;
            if (support > bestSupport) {
                bestSupport = support;
                best = target;
            }
        }
    }
    return best;
}

// Weighted least squares over the edges that agree, which get fewer and better in each round.
cv::Vec3d refine(cv::Vec3d target, const std::vector<Edge> &edges)
{
    constexpr double kParallel = 1e-4; // lines in one spot don't show where they meet
    for (double tolerance = kRoughMiss; tolerance > kFineMiss; tolerance *= 0.9) {
        cv::Matx33d sum = cv::Matx33d::zeros();
        for (const Edge &edge : edges) {
            const double miss = missOf(edge, target) / tolerance;
            if (miss >= 1)
                continue;
            const cv::Vec2d way = wayTo(target, edge.middle);
            const double weight =
                std::pow(edge.length * (1 - miss * miss), 2) / std::max(way.dot(way), 1e-9);
            sum += weight * edge.line * edge.line.t();
            sum(2, 2) += weight * kParallel;
        }
        cv::Vec3d values;
        cv::Matx33d vectors;
        cv::eigen(sum, values, vectors);
        const double distance = std::hypot(vectors(2, 0), vectors(2, 1));
        if (distance < 1e-3)
            break;
        target = cv::Vec3d(vectors(2, 0), vectors(2, 1), vectors(2, 2)) / distance;
    }
    return target;
}

double lengthOf(const std::vector<Edge> &edges)
{
    return std::accumulate(edges.begin(), edges.end(), 0.0,
                           [](double sum, const Edge &edge) { return sum + edge.length; });
}

// The edges that agree best. They are taken out of the given ones.
Party takeLargestParty(std::vector<Edge> &edges, Axis axis)
{
    Party party{refine(vote(edges, axis), edges), {}};
    if (party.target[axis] < 0)
        party.target = -party.target;
    const auto others = std::stable_partition(edges.begin(), edges.end(), [&](const Edge &edge) {
        return missOf(edge, party.target) < kRoughMiss;
    });
    party.edges.assign(edges.begin(), others);
    edges.erase(edges.begin(), others);
    return party;
}

// The part of the convergence that all lines together support.
double strengthOf(const Party &party, const std::vector<Edge> &others)
{
    const cv::Vec3d parallel = weakened(party.target, 0);
    double agreeing = 0;
    for (const Edge &edge : party.edges)
        agreeing += edge.length * std::abs(signedMiss(edge, parallel) - //
                                           signedMiss(edge, party.target));
    double disagreeing = 0;
    double lost = 0;
    for (const Edge &edge : others) {
        const double change = signedMiss(edge, parallel) - signedMiss(edge, party.target);
        const double wanted = signedMiss(edge, parallel) / change; // what suits this edge
        if (missOf(edge, party.target) > kWidestTaper || !(wanted < 1 && wanted > -kMostOpposed))
            continue;
        disagreeing += edge.length * std::abs(change);
        lost += edge.length * std::abs(change) * (1 - wanted);
    }
    const double all = std::max(agreeing + disagreeing, 1e-9);
    const double doubt = (disagreeing / all - kFewDisagree) / (kManyDisagree - kFewDisagree);
    return 1 - std::clamp(doubt, 0.0, 1.0) * lost / all;
}

// Cables, stairs and roofs lean by nature. Whole buildings only do when the camera was held askew,
// and then little else is level.
bool isMeantToLean(const Party &party, Axis axis, std::vector<Edge> levelEdges)
{
    if (std::abs(party.target[1 - axis]) < kMostLeaning)
        return false;
    std::erase_if(levelEdges,
                  [](const Edge &edge) { return std::abs(edge.direction[1]) > kNearlyLevel; });
    const double longest = levelEdges.empty() ? 0 : levelEdges.front().length;
    return longest > kClearHorizon ||
           lengthOf(levelEdges) > std::max(kManyLevel, lengthOf(party.edges) / 2);
}

std::array<cv::Vec2d, 2> endsOf(const Edge &edge)
{
    const cv::Vec2d half = edge.length / 2 * edge.direction;
    return {edge.middle - half, edge.middle + half};
}

bool isCorner(const Edge &a, const Edge &b)
{
    for (const cv::Vec2d &end : endsOf(a)) {
        for (const cv::Vec2d &other : endsOf(b)) {
            if (cv::norm(end - other) < kCornerGap)
                return true;
        }
    }
    return false;
}

double lengthAtCorners(std::vector<Edge> edges, const std::vector<Edge> &across)
{
    std::erase_if(edges, [&](const Edge &edge) {
        return std::none_of(across.begin(), across.end(),
                            [&](const Edge &other) { return isCorner(edge, other); });
    });
    return lengthOf(edges);
}

// Where most of them are. Long ones count more: a horizon more than the clouds above it.
cv::Vec3d directionOf(const Party &party)
{
    cv::Vec2d sum;
    double weights = 0;
    for (const Edge &edge : party.edges) {
        sum += edge.length * edge.length * edge.middle;
        weights += edge.length * edge.length;
    }
    const cv::Vec2d way = cv::normalize(wayTo(party.target, sum / weights));
    return {way[0], way[1], 0};
}

// The standard deviation of their places, across the axis.
double spreadOf(const std::vector<Edge> &edges, Axis axis)
{
    double sum = 0;
    double squares = 0;
    for (const Edge &edge : edges) {
        sum += edge.length * edge.middle[1 - axis];
        squares += edge.length * edge.middle[1 - axis] * edge.middle[1 - axis];
    }
    const double length = lengthOf(edges);
    return std::sqrt(std::max(0.0, squares / length - std::pow(sum / length, 2)));
}

// Two long edges far from each other: left before right and bottom before top.
std::array<Trend::Line, 2> linesToShow(const Party &party, Axis axis)
{
    const auto worth = [&](const Edge &edge) {
        return edge.length * (1 - missOf(edge, party.target) / kRoughMiss);
    };
    const Edge *first = &party.edges.front();
    const Edge *second = first;
    double best = 0;
    for (const Edge &a : party.edges) {
        for (const Edge &b : party.edges) {
            // Positive when a comes before b.
            const double apart = cross(a.direction * (a.direction[axis] < 0 ? -1 : 1), //
                                       a.middle - b.middle);
            if (const double both = apart * worth(a) * worth(b); both > best) {
                best = both;
                first = &a;
                second = &b;
            }
        }
    }
    return {{{first->middle, first->length}, {second->middle, second->length}}};
}

} // namespace

std::vector<PointD> Trend::points(double part, Size picture) const
{
    const double unit = std::max(picture.width, picture.height);
    const cv::Vec3d aim = weakened(target, part * strength);
    const auto end = [&](const Line &line, double side) {
        const cv::Vec2d way = wayTo(aim, line.middle);
        const cv::Vec2d place = line.middle + side * line.length / 2 / cv::norm(way) * way;
        return PointD{picture.width / 2.0 + unit * place[0],
                      picture.height / 2.0 + unit * place[1]};
    };
    const auto &[first, second] = shown;
    if (axis == kPlumb)
        return {end(first, -1), end(first, 1), end(second, 1), end(second, -1)};
    return {end(first, 1), end(first, -1), end(second, 1), end(second, -1)};
}

std::optional<Trend> FindTrend(const std::vector<LineSegment> &lines, Size picture, Axis axis,
                               const Caution &caution)
{
    std::vector<Edge> edges = edgesNear(axis, lines, picture);
    Party party = takeLargestParty(edges, axis);
    while (lengthOf(party.edges) > caution.length &&
           isMeantToLean(party, axis, axis == kLevel ? edges : edgesNear(kLevel, lines, picture)))
        party = takeLargestParty(edges, axis);

    const double agreeing = lengthOf(party.edges);
    const double change = std::abs(party.target[2]) + std::abs(party.target[1 - axis]);
    if (agreeing < caution.length ||
        agreeing < (caution.share + caution.growth * change) * (agreeing + lengthOf(edges)))
        return {};
    if (caution.corners > 0 &&
        lengthAtCorners(party.edges, edgesNear(axis == kPlumb ? kLevel : kPlumb, lines, picture)) <
            caution.corners * agreeing)
        return {};
    return Trend{axis,
                 party.target,
                 directionOf(party),
                 axis == kPlumb ? strengthOf(party, edges) : 1,
                 spreadOf(party.edges, axis),
                 linesToShow(party, axis)};
}

} // namespace Juv

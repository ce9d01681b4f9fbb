#include "linefinder.h"

#include "framework/parallel.h"
#include "tiles.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>
#include <array>
#include <iterator>
#include <optional>

namespace Juv {

namespace {

// The first two are shares of the picture's longer side.
constexpr double kLongLine = 0.03; // short ones are at least half as long
constexpr double kBorder = 0.006;
constexpr int kSmallestPicture = 16; // pixels
constexpr int kTile = 250;           // pixels
constexpr float kSameLine = 1.5f;    // pixels

// Joins a line that was found in two tiles. None when they are different lines.
std::optional<cv::Vec4f> joinedLine(const cv::Vec4f &a, const cv::Vec4f &b)
{
    const cv::Point2f start(a[0], a[1]);
    const cv::Point2f way = cv::Point2f(a[2], a[3]) - start;
    const float length = std::hypot(way.x, way.y);
    std::array<float, 2> along;
    for (int end = 0; end < 2; ++end) {
        const cv::Point2f place = cv::Point2f(b[2 * end], b[2 * end + 1]) - start;
        along[end] = place.dot(way) / length;
        if (std::abs(float(place.cross(way))) > kSameLine * length)
            return {};
    }
    // All lines run with the darker side on the same hand, so opposite ones are different lines.
    if (along[1] <= along[0] || along[0] > length + kSameLine || along[1] < -kSameLine)
        return {};
    const bool isFirst = along[0] > 0;
    const bool isLast = along[1] < length;
    return cv::Vec4f(isFirst ? a[0] : b[0], isFirst ? a[1] : b[1], //
                     isLast ? a[2] : b[2], isLast ? a[3] : b[3]);
}

std::vector<cv::Vec4f> joined(std::vector<cv::Vec4f> lines)
{
    for (size_t i = 0; i < lines.size(); ++i) {
        for (size_t j = i + 1; j < lines.size();) {
            const auto whole = joinedLine(lines[i], lines[j]);
            if (whole) {
                lines[i] = *whole;
                lines.erase(lines.begin() + j);
                j = i + 1;
            } else {
                ++j;
            }
        }
    }
    return lines;
}

// The detector uses one core, so it gets the picture in tiles. They overlap, so that no line is
// too short in all of them.
std::vector<cv::Vec4f> detectLines(const cv::Mat &grey, int overlap)
{
    const Rect tiles = TilesOf({0, 0, grey.cols, grey.rows}, kTile);
    std::vector<std::vector<cv::Vec4f>> found(tiles.width * tiles.height);
    RunInParallel(int(found.size()), [&](int tile) {
        const cv::Rect core(tile % tiles.width * kTile, tile / tiles.width * kTile, kTile, kTile);
        const cv::Rect part =
            cv::Rect(core.x - overlap, core.y - overlap, kTile + 2 * overlap, kTile + 2 * overlap) &
            cv::Rect({}, grey.size());
        cv::createLineSegmentDetector()->detect(grey(part), found[tile]);
        const cv::Vec4f corner(part.x, part.y, part.x, part.y);
        for (cv::Vec4f &line : found[tile])
            line += corner;
    });
    std::vector<cv::Vec4f> lines;
    for (const std::vector<cv::Vec4f> &part : found) {
        std::copy_if(part.begin(), part.end(), std::back_inserter(lines), [&](const auto &line) {
            return std::hypot(line[2] - line[0], line[3] - line[1]) >= overlap / 2.0;
        });
    }
    return joined(std::move(lines));
}

} // namespace

FoundLines FindLines(const cv::Mat &grey, Size picture)
{
    const int longSide = std::max(grey.cols, grey.rows);
    if (std::min(grey.cols, grey.rows) < kSmallestPicture)
        return {};
    // Frames of scans are straight, but no part of the scene.
    const int border = 1 + cvRound(kBorder * longSide);
    const cv::Rect inside(border, border, grey.cols - 2 * border, grey.rows - 2 * border);

    const double scaleX = static_cast<double>(picture.width) / grey.cols;
    const double scaleY = static_cast<double>(picture.height) / grey.rows;
    FoundLines found;
    for (const cv::Vec4f &line : detectLines(grey, cvCeil(kLongLine * longSide))) {
        const cv::Point middle((line[0] + line[2]) / 2, (line[1] + line[3]) / 2);
        if (!inside.contains(middle))
            continue;
        found.allLines.push_back(
            {{line[0] * scaleX, line[1] * scaleY}, {line[2] * scaleX, line[3] * scaleY}});
        if (std::hypot(line[2] - line[0], line[3] - line[1]) >= kLongLine * longSide)
            found.lines.push_back(found.allLines.back());
    }
    return found;
}

} // namespace Juv

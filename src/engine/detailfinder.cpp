#include "detailfinder.h"

#include "framework/pixelmatrix.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>

namespace Juv {

namespace {

constexpr int kSearchSize = 250; // pixels
constexpr int kLinesRead = 2;    // for each line of pixels that is searched
// Of the range from black to white, between neighbours. Noise has less; what has twice as
// much counts in full, so that one bright lamp isn't worth more than a house.
constexpr double kLeastContrast = 0.02;
// Of the picture. Where not much more than this stands out, it is no subject.
constexpr double kSpecks = 0.002;
// Of all details. Towers and spires have more, birds don't.
constexpr double kOutliers = 0.001;
// Of the picture's height. Enough of a tower to tell where it stands.
constexpr double kTopPart = 0.05;
// Of white, in blue light. Skies with all their clouds are brighter; of buildings only white ones
// are, and these are seldom as blue.
constexpr double kSky = 0.65;

cv::Mat detailsOf(const PixelData &pixels)
{
    const cv::Mat picture = MatrixOf(pixels);
    const int longSide = std::max(picture.cols, picture.rows);
    const int step = std::max(1, longSide / (kLinesRead * kSearchSize));
    const cv::Mat lines((picture.rows + step - 1) / step, picture.cols, picture.type(),
                        picture.data, picture.step * step);
    const double shrink = std::min(1.0, double(kSearchSize) / longSide);
    const cv::Size size(std::max(1, cvRound(shrink * picture.cols)),
                        std::max(1, cvRound(shrink * picture.rows)));
    cv::Mat small;
    cv::resize(lines, small, size, 0, 0, cv::INTER_AREA);
    cv::Mat green;
    cv::Mat blue;
    cv::extractChannel(small, green, 1);
    cv::extractChannel(small, blue, pixels.Layout() == SampleLayout::kBgra ? 0 : 2);

    const double white = small.depth() == CV_8U ? 0xff : 0xffff;
    const cv::Mat around = cv::Mat::ones(3, 3, CV_8U);
    cv::Mat details;
    cv::morphologyEx(green, details, cv::MORPH_GRADIENT, around);
    details.convertTo(details, CV_8U, 0xff / (kLeastContrast * white), -0xff); // stays in 0 to 255
    cv::Mat isSky = (blue > kSky * white) & (green - blue < kLeastContrast * white);
    cv::erode(isSky, isSky, around);
    details.setTo(0, isSky);
    return details;
}

// The middle of the uppermost things, above which only few details are. What the picture itself
// cuts off has no top, and doesn't count.
PointD topOf(const cv::Mat &details, double few)
{
    cv::Mat whole;
    details.copyTo(whole, cv::repeat(details.row(0) == 0, details.rows, 1));
    for (int row = 0; row < whole.rows; ++row) {
        few -= cv::sum(whole.row(row))[0];
        if (few >= 0)
            continue;
        const int end = std::min(whole.rows, row + 1 + cvRound(kTopPart * whole.rows));
        const cv::Moments sums = cv::moments(whole.rowRange(row, end));
        return {(sums.m10 / sums.m00 + 0.5) / whole.cols - 0.5, double(row) / whole.rows - 0.5};
    }
    return {0, 0.5};
}

} // namespace

PictureDetails FindDetails(const PixelData &picture)
{
    const cv::Mat details = detailsOf(picture);
    const cv::Moments sums = cv::moments(details);
    const double all = sums.m00 + kSpecks * 0xff * double(details.total());
    const double few = kOutliers * all;
    const cv::Mat turned = details.t();
    cv::Mat upsideDown;
    cv::Mat turnedBack;
    cv::flip(details, upsideDown, 0);
    cv::flip(turned, turnedBack, 0);
    const PointD left = topOf(turned, few);
    const PointD right = topOf(turnedBack, few);
    const PointD bottom = topOf(upsideDown, few);
    return {{(sums.m10 - sums.m00 * (details.cols - 1) / 2) / all / details.cols,
             (sums.m01 - sums.m00 * (details.rows - 1) / 2) / all / details.rows},
            {left.y, left.x},
            topOf(details, few),
            {-right.y, right.x},
            {bottom.x, -bottom.y}};
}

} // namespace Juv

#include "detailfinder.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>

namespace Juv {

namespace {

constexpr int kSearchSize = 250; // pixels
constexpr int kLinesRead = 2;    // for each line of pixels that is searched
// Of the range from black to white, between neighbours. Noise and clouds have less; what has twice
// as much counts in full, so that one bright lamp isn't worth more than a house.
constexpr double kLeastContrast = 0.02;
// Of the picture. Where not much more than this stands out, it is no subject.
constexpr double kSpecks = 0.002;

} // namespace

PointD MiddleOfDetails(const cv::Mat &picture)
{
    const int longSide = std::max(picture.cols, picture.rows);
    const int step = std::max(1, longSide / (kLinesRead * kSearchSize));
    const cv::Mat lines((picture.rows + step - 1) / step, picture.cols, picture.type(),
                        picture.data, picture.step * step);
    const double shrink = std::min(1.0, double(kSearchSize) / longSide);
    const cv::Size size(std::max(1, cvRound(shrink * picture.cols)),
                        std::max(1, cvRound(shrink * picture.rows)));
    cv::Mat small;
    cv::extractChannel(lines, small, 1); // green, the brightest, in all layouts
    cv::resize(small, small, size, 0, 0, cv::INTER_AREA);

    cv::Mat details;
    cv::morphologyEx(small, details, cv::MORPH_GRADIENT, cv::Mat::ones(3, 3, CV_8U));
    const double white = small.depth() == CV_8U ? 0xff : 0xffff;
    details.convertTo(details, CV_8U, 0xff / (kLeastContrast * white), -0xff); // stays in 0 to 255

    const cv::Moments sums = cv::moments(details);
    const double all = sums.m00 + kSpecks * 0xff * double(details.total());
    return {(sums.m10 - sums.m00 * (details.cols - 1) / 2) / all / details.cols,
            (sums.m01 - sums.m00 * (details.rows - 1) / 2) / all / details.rows};
}

} // namespace Juv

#include "detailfinder.h"

#include "framework/pixelmatrix.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>
#include <vector>

namespace Juv {

namespace {

constexpr int kSearchSize = 250; // pixels
constexpr int kLinesRead = 2;    // for each line of pixels that is searched
// Of the range from black to white, against the mean around. Clouds are smooth and have less.
constexpr double kLeastContrast = 0.02;
// Times that of the picture's calmest quarter, mostly sky or walls. Grain seldom has more.
constexpr double kMostGrain = 1.75;
// Of white, as the mean of what is above that. With hardly more, the picture's middle counts.
constexpr double kSpecks = 0.002;
// Of the picture. Most ceilings have less that is empty, between their lamps and beams.
constexpr double kLeastSky = 0.08;
// Of the picture's height. Birds and cables are lower.
constexpr double kLeastHeight = 0.05;
// Of the picture's width. What stands there is less of a subject, and a strong correction cuts it
// off anyway.
constexpr double kSide = 0.3;
// Of white, in blue light and what that has more than green. Skies with all their clouds are
// brighter; of buildings only white ones are, and these are seldom as blue.
constexpr double kSky = 0.65;

double grainOf(const cv::Mat &contrast)
{
    std::vector<uint8_t> values(contrast.begin<uint8_t>(), contrast.end<uint8_t>());
    const auto quarter = values.begin() + values.size() / 4;
    std::nth_element(values.begin(), quarter, values.end());
    return kMostGrain * *quarter;
}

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
    cv::blur(green, details, around.size());
    cv::absdiff(green, details, details);
    details.convertTo(details, CV_8U, 0xff / white);
    cv::dilate(details, details, around);
    cv::subtract(details, std::max(0xff * kLeastContrast, grainOf(details)), details);
    cv::Mat isSky = (2 * blue - green > kSky * white) & (green - blue < kLeastContrast * white);
    cv::erode(isSky, isSky, around);
    details.setTo(0, isSky);
    return details;
}

// The part of the picture that is empty from its top on.
double skyOf(const cv::Mat &details)
{
    int sky = 0;
    for (int x = 0; x < details.cols; ++x) {
        for (int y = 0; y < details.rows && details.at<uint8_t>(y, x) == 0; ++y)
            ++sky;
    }
    return sky / double(details.total());
}

// How far below the picture's middle things begin, those at its sides aside. Only what stands
// before a sky has a top, and not what the picture itself cuts off.
double topOf(const cv::Mat &details)
{
    constexpr double kNone = 0.5;
    if (skyOf(details) < kLeastSky)
        return kNone;
    cv::Mat things;
    details.copyTo(things, cv::repeat(details.row(0) == 0, details.rows, 1));
    const int height = std::max(1, cvRound(kLeastHeight * details.rows));
    cv::morphologyEx(things, things, cv::MORPH_OPEN, cv::Mat::ones(height, 1, CV_8U));
    const int side = cvRound(kSide * details.cols);
    const cv::Rect found = cv::boundingRect(things.colRange(side, details.cols - side));
    return found.empty() ? kNone : double(found.y) / details.rows - 0.5;
}

} // namespace

PictureDetails FindDetails(const PixelData &picture)
{
    const cv::Mat details = detailsOf(picture);
    const cv::Moments sums = cv::moments(details);
    const double all = sums.m00 + kSpecks * 0xff * double(details.total());
    const cv::Mat turned = details.t();
    cv::Mat upsideDown;
    cv::Mat turnedBack;
    cv::flip(details, upsideDown, 0);
    cv::flip(turned, turnedBack, 0);
    return {{(sums.m10 - sums.m00 * (details.cols - 1) / 2) / all / details.cols,
             (sums.m01 - sums.m00 * (details.rows - 1) / 2) / all / details.rows},
            {topOf(turned), 0},
            {0, topOf(details)},
            {-topOf(turnedBack), 0},
            {0, -topOf(upsideDown)}};
}

} // namespace Juv

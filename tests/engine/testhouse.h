#pragma once

#include "testcamera.h"

#include <opencv2/imgproc.hpp>

inline cv::Mat noisy(cv::Mat picture, double strength)
{
    cv::RNG random(7);
    cv::Mat noise(picture.size(), CV_16S);
    random.fill(noise, cv::RNG::NORMAL, 0, strength);
    cv::add(picture, noise, picture, {}, CV_8U);
    return picture;
}

// A wall with rows of windows, behind it another one that runs away from the camera.
inline cv::Mat photoOfHouse(const TestCamera &camera)
{
    cv::Mat picture(camera.canvas.height, camera.canvas.width, CV_8U, cv::Scalar(210));
    const auto fill = [&](const std::array<Juv::PointD, 4> &corners, int grey) {
        std::vector<cv::Point> outline;
        for (const Juv::PointD corner : corners)
            outline.emplace_back(cvRound((corner.x - 0.5) * 16), cvRound((corner.y - 0.5) * 16));
        cv::fillConvexPoly(picture, outline, cv::Scalar(grey), cv::LINE_AA, 4);
    };
    const auto rectangle = [&](double x, double y, double width, double height, int grey) {
        fill({camera.see(x, y), camera.see(x + width, y), camera.see(x + width, y + height),
              camera.see(x, y + height)},
             grey);
    };
    fill({camera.see(-0.3, -0.5), camera.see(-0.3, -0.5, 2), camera.see(-0.3, 0.3, 2),
          camera.see(-0.3, 0.3)},
         170);
    rectangle(-0.3, -0.5, 2.8, 0.8, 140);
    for (int column = 0; column < 19; ++column) {
        for (int row = 0; row < 5; ++row)
            rectangle(-0.25 + 0.14 * column, -0.45 + 0.15 * row, 0.06, 0.09, 60);
    }
    cv::GaussianBlur(picture, picture, {}, 0.7);
    return noisy(picture, 5);
}

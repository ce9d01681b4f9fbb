// Straightens photographs by itself and shows what came of it: a table, and for each photograph a
// picture of the corrected canvas with its automatic crop. For judging changes by eye.

#include "engine/agent.h"
#include "engine/linefinder.h"
#include "framework/pixelmatrix.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <numbers>

using namespace Juv;

namespace {

constexpr int kSearchSize = 1000;
constexpr int kShownSize = 600;
constexpr double kMostAslant = 20; // degrees; what leans more isn't meant to be plumb or level

std::vector<LineSegment> linesOf(const Image &image)
{
    cv::Mat grey;
    cv::cvtColor(MatrixOf(*image.Pixels()), grey, cv::COLOR_RGB2GRAY);
    const double shrink = std::min(1.0, double(kSearchSize) / std::max(grey.cols, grey.rows));
    cv::resize(grey, grey, {}, shrink, shrink, cv::INTER_AREA);
    return FindLines(grey, image.Size());
}

// Degrees from plumb or from level.
double aslant(const LineSegment &line, bool plumb)
{
    const double x = std::abs(line.to.x - line.from.x);
    const double y = std::abs(line.to.y - line.from.y);
    return (plumb ? std::atan2(x, y) : std::atan2(y, x)) * 180 / std::numbers::pi;
}

// The median over all that are nearly plumb or level in the photograph, by their length there.
double median(const std::vector<LineSegment> &before, const std::vector<LineSegment> &after,
              bool plumb)
{
    std::vector<std::pair<double, double>> angles;
    double whole = 0;
    for (size_t i = 0; i < before.size(); ++i) {
        if (aslant(before[i], plumb) > kMostAslant)
            continue;
        const double length = std::hypot(before[i].to.x - before[i].from.x, //
                                         before[i].to.y - before[i].from.y);
        angles.emplace_back(aslant(after[i], plumb), length);
        whole += length;
    }
    std::sort(angles.begin(), angles.end());
    double sum = 0;
    for (const auto &[angle, length] : angles) {
        if (sum += length; sum >= whole / 2)
            return angle;
    }
    return 0;
}

Dictionary wantedFor(const std::string &mode)
{
    Dictionary wanted{{"KeystoningActive", true}, {"CropActive", false}};
    if (mode == "Horizon")
        wanted.AddEntriesFromDictionary(
            {{"KeystoningHorizonActive", true}, {"KeystoningHorizonAuto", true}});
    else
        wanted.AddEntriesFromDictionary({{"KeystoningMode", "Auto"}, {"KeystoningAutoMode", mode}});
    return wanted;
}

// The part of the photograph that a frame in the corrected one shows.
double partKept(const cv::Rect2d &frame, const ICoordConverter &converter, Size photograph)
{
    std::vector<cv::Point2f> kept;
    for (const cv::Point2d corner :
         {frame.tl(), {frame.br().x, frame.y}, frame.br(), {frame.x, frame.br().y}}) {
        PointD place;
        converter.Project(ICoordConverter::kOutputImage, corner.x, corner.y,
                          ICoordConverter::kInputImage, place.x, place.y);
        kept.emplace_back(place.x, place.y);
    }
    return cv::contourArea(kept) / (double(photograph.width) * photograph.height);
}

void saveSmall(Target &target, const cv::Rect2d &frame, const std::string &path)
{
    Size size;
    target.ComputeScaledOutputSize(0, size);
    unsigned int scale = 0;
    while (std::max(size.width, size.height) >> (scale + 1) >= kShownSize)
        ++scale;
    Size shown;
    target.ComputeScaledOutputSize(scale, shown);
    const auto pixels = std::make_shared<PixelData>(SampleType::kUInt8, SampleLayout::kRgb,
                                                    shown.width, shown.height);
    target.ComputeScaledOutputImage(*pixels, scale, nullptr);
    const double shrink = double(shown.width) / size.width;
    cv::rectangle(MatrixOf(*pixels),
                  cv::Rect(cv::Point(frame.tl() * shrink), cv::Point(frame.br() * shrink)),
                  {255, 60, 0}, 3);
    CreateImageFromPixelData(pixels)->SaveDeduceFormat(path, {}, nullptr, nullptr);
}

void survey(const std::string &path, const std::string &mode, const std::string &folder)
{
    const ImagePtr image = LoadFullImage(path, {}, nullptr);
    if (!image)
        return;
    Agent agent(image);
    Target *const target = agent.AddTarget(CorrectionMode::Preview, wantedFor(mode));
    const Dictionary answers = target->GetOutputParams();
    const auto converter = Target::GetCoordConverterFromOutputParams(answers);

    const std::vector<LineSegment> before = linesOf(*image);
    std::vector<LineSegment> after = before;
    for (LineSegment &line : after) {
        for (PointD *const end : {&line.from, &line.to})
            converter->Project(ICoordConverter::kInputImage, end->x, end->y,
                               ICoordConverter::kOutputImage, end->x, end->y);
    }
    Size size;
    target->ComputeScaledOutputSize(0, size);
    const ValueArray crop = answers.GetValueForKey("CropRectAuto").AsValueArray();
    const cv::Rect2d frame(crop[0].AsDouble() * size.width, crop[1].AsDouble() * size.height,
                           crop[2].AsDouble() * size.width, crop[3].AsDouble() * size.height);

    const std::string name = std::filesystem::path(path).stem().string();
    const char *const status = mode == "Horizon" ? "HorizonAutoStatus" : "KeystoningAutoStatus";
    std::printf("%s\t%s\t%s\t%.1f\t%.1f\t%.1f\t%.1f\t%.0f\n", name.c_str(), mode.c_str(),
                answers.GetValueForKey(status).AsString().c_str(), median(before, before, true),
                median(before, after, true), median(before, before, false),
                median(before, after, false), 100 * partKept(frame, *converter, image->Size()));
    saveSmall(*target, frame, folder + "/" + name + "." + mode + ".jpg");
}

} // namespace

int main(int count, char **arguments)
{
    if (count < 3) {
        std::puts("straightening_survey FOLDER PHOTOGRAPH...");
        return 1;
    }
    std::filesystem::create_directories(arguments[1]);
    std::puts("photograph\tlines\tanswer\tlean before\tafter\tslope before\tafter\t% kept");
    for (int i = 2; i < count; ++i) {
        for (const char *mode : {"Full", "Vertical", "Horizontal", "Horizon"})
            survey(arguments[i], mode, arguments[1]);
    }
}

// Straightens photographs by itself and shows what came of it: a table, and for each photograph a
// picture of the corrected canvas with its automatic crop. For judging changes by eye.

#include "engine/agent.h"
#include "engine/linefinder.h"
#include "framework/orientation.h"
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
    return FindLines(grey, image.Size()).lines;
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

// The engine speaks of the lines as they are stored.
const char *storedMode(const std::string &mode, const Dictionary &asShown)
{
    const auto orientation =
        OrientationNumber(asShown.GetValueForKey("OutputOrientation").AsString());
    const bool isSideways = orientation.value_or(1) > 4;
    return mode == "Full" ? "Full" : (mode == "Vertical") != isSideways ? "Vertical" : "Horizontal";
}

Dictionary wantedFor(const std::string &mode, const Dictionary &asShown)
{
    Dictionary wanted = asShown;
    wanted.SetValueForKey("KeystoningActive", true);
    if (mode == "Horizon")
        wanted.AddEntriesFromDictionary(
            {{"KeystoningHorizonActive", true}, {"KeystoningHorizonAuto", true}});
    else
        wanted.AddEntriesFromDictionary(
            {{"KeystoningMode", "Auto"}, {"KeystoningAutoMode", storedMode(mode, asShown)}});
    return wanted;
}

using Converter = std::unique_ptr<ICoordConverter>;

Converter converterOf(Target &target)
{
    return Target::GetCoordConverterFromOutputParams(target.GetOutputParams());
}

std::vector<LineSegment> seenIn(std::vector<LineSegment> lines, const ICoordConverter &converter)
{
    for (LineSegment &line : lines) {
        for (PointD *const end : {&line.from, &line.to})
            converter.Project(ICoordConverter::kInputImage, end->x, end->y,
                              ICoordConverter::kOutputImage, end->x, end->y);
    }
    return lines;
}

// The corners of the automatic crop, clockwise: 0 to 1 across the photograph.
std::vector<PointD> automaticCrop(Agent &agent, Dictionary wanted)
{
    wanted.AddEntriesFromDictionary({{"CropActive", true}, {"CropAuto", true}});
    const Converter converter = converterOf(*agent.AddTarget(CorrectionMode::Preview, wanted));
    std::vector<PointD> corners{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (PointD &corner : corners)
        converter->ProjectNormalized(ICoordConverter::kOutputImage, corner.x, corner.y,
                                     ICoordConverter::kInputImage, corner.x, corner.y);
    return corners;
}

// Of the crop's corners, the first and the third span it: it is upright.
void saveSmall(Target &target, const std::vector<PointD> &crop, const std::string &path)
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
    const auto pixelAt = [&](PointD place) {
        return cv::Point(int(place.x * shown.width), int(place.y * shown.height));
    };
    cv::rectangle(MatrixOf(*pixels), cv::Rect(pixelAt(crop[0]), pixelAt(crop[2])), {255, 60, 0}, 3);
    CreateImageFromPixelData(pixels)->SaveDeduceFormat(path, {}, nullptr, nullptr);
}

void survey(const std::string &path, const std::string &mode, const std::string &folder)
{
    const ImagePtr image = LoadFullImage(path, {}, nullptr);
    if (!image)
        return;
    const Dictionary asShown{
        {"OutputOrientation", image->GetMetadata()->GetOutputOrientation().value_or("")}};
    const Dictionary wanted = wantedFor(mode, asShown);
    Agent agent(image);
    Target *const target = agent.AddTarget(CorrectionMode::Preview, wanted);
    const Converter converter = converterOf(*target);

    const std::vector<LineSegment> lines = linesOf(*image);
    const std::vector<LineSegment> before =
        seenIn(lines, *converterOf(*agent.AddTarget(CorrectionMode::Preview, asShown)));
    const std::vector<LineSegment> after = seenIn(lines, *converter);

    std::vector<cv::Point2f> kept;
    std::vector<PointD> crop = automaticCrop(agent, wanted);
    for (PointD &corner : crop) {
        kept.emplace_back(corner.x, corner.y);
        converter->ProjectNormalized(ICoordConverter::kInputImage, corner.x, corner.y,
                                     ICoordConverter::kOutputImage, corner.x, corner.y);
    }

    const std::string name = std::filesystem::path(path).stem().string();
    const char *const status = mode == "Horizon" ? "HorizonAutoStatus" : "KeystoningAutoStatus";
    std::printf("%s\t%s\t%s\t%.1f\t%.1f\t%.1f\t%.1f\t%.0f\n", name.c_str(), mode.c_str(),
                target->GetOutputParams().GetValueForKey(status).AsString().c_str(),
                median(before, before, true), median(before, after, true),
                median(before, before, false), median(before, after, false),
                100 * cv::contourArea(kept));
    saveSmall(*target, crop, folder + "/" + name + "." + mode + ".jpg");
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

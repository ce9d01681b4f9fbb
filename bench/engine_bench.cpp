#include "engine/agent.h"
#include "engine/engine.h"
#include "framework/pixelmatrix.h"
#include "measure.h"
#include "photograph.h"

#include <opencv2/imgproc.hpp>

#include <filesystem>

using namespace Juv;

namespace {

PixelData makePixels(Size size)
{
    return {SampleType::kUInt8, SampleLayout::kRgb, size.width, size.height};
}

Dictionary perspective(int upDown = 30)
{
    return {{"KeystoningActive", true},  {"KeystoningUpDown", upDown},
            {"KeystoningLeftRight", 10}, {"KeystoningHorizonActive", true},
            {"KeystoningHorizon", 1.5},  {"CropActive", true},
            {"CropAuto", true}};
}

Dictionary automatic()
{
    return {{"KeystoningActive", true},
            {"KeystoningMode", "Auto"},
            {"KeystoningAutoMode", "Full"},
            {"CropActive", true},
            {"CropAuto", true}};
}

Value warpGrids()
{
    constexpr int kNodes = 9;
    ValueArray input;
    ValueArray output;
    for (int i = 0; i < kNodes * kNodes; ++i) {
        const double x = double(i % kNodes) / (kNodes - 1);
        const double y = double(i / kNodes) / (kNodes - 1);
        for (const double value : {x, y})
            input.Append(value);
        output.Append(x + 0.01 * std::sin(7 * y));
        output.Append(y + 0.01 * std::sin(5 * x));
    }
    return Dictionary{{"PointsPerRow", kNodes},
                      {"PointsPerColumn", kNodes},
                      {"InputGrid", input},
                      {"OutputGrid", output}};
}

Dictionary everything()
{
    Dictionary parameters = perspective();
    parameters.AddEntriesFromDictionary({{"DistortionActive", true},
                                         {"DistortionType", "Barrel"},
                                         {"DistortionIntensity", 0.3},
                                         {"AnamorphosisActive", true},
                                         {"AnamorphosisType", "Spherical"},
                                         {"GridWarpingActive", true},
                                         {"GridWarpingGrids", warpGrids()}});
    return parameters;
}

Dictionary miniature()
{
    const auto gradient = [](double from, double to) {
        return Dictionary{{"BlurRadius", 100},
                          {"NoCorrectionPoint", ValueArray{0.5, from}},
                          {"FullCorrectionPoint", ValueArray{0.5, to}}};
    };
    return {{"TiltShiftActive", true},
            {"TiltShiftGradient1", gradient(0.4, 0.25)},
            {"TiltShiftGradient2", gradient(0.6, 0.75)}};
}

// What OpenCV needs to make the same picture, as far as it can.
cv::Mat matrixToStored(Target &target)
{
    const auto converter = Target::GetCoordConverterFromOutputParams(target.GetOutputParams());
    const std::array<cv::Point2f, 4> corners{{{0, 0}, {1000, 0}, {1000, 1000}, {0, 1000}}};
    std::array<cv::Point2f, 4> places;
    for (size_t i = 0; i < corners.size(); ++i) {
        double x = 0;
        double y = 0;
        converter->Project(ICoordConverter::kOutputImage, corners[i].x, corners[i].y,
                           ICoordConverter::kInputImage, x, y);
        places[i] = {float(x), float(y)};
    }
    return cv::getPerspectiveTransform(corners.data(), places.data());
}

void warpBarely(const cv::Mat &from, cv::Mat to, const cv::Mat &matrix)
{
    cv::warpPerspective(from, to, matrix, to.size(), cv::INTER_CUBIC | cv::WARP_INVERSE_MAP);
}

void compareFullSize(const char *name, Agent &agent, const cv::Mat &source,
                     const Dictionary &parameters)
{
    Target *const target = agent.AddTarget(CorrectionMode::Save, parameters);
    const cv::Mat matrix = matrixToStored(*target);
    Size size;
    target->ComputeScaledOutputSize(0, size);
    PixelData ours = makePixels(size);
    PixelData theirs = makePixels(size);
    compare(
        name, [&] { target->ComputeScaledOutputImage(ours, 0, nullptr); },
        [&] { warpBarely(source, MatrixOf(theirs), matrix); });
    agent.RemoveTarget(target->Name());
}

void comparePreview(Agent &agent)
{
    constexpr int kScale = 2;
    Target *const target = agent.AddTarget(CorrectionMode::Preview, perspective());
    const cv::Mat matrix = matrixToStored(*target);
    PixelData small = makePixels({kWidth >> kScale, kHeight >> kScale});
    MatrixOf(small).setTo(100);
    PixelData theirs = makePixels({kWidth >> kScale, kHeight >> kScale});
    int slider = 0;
    const auto preview = [&] {
        Dictionary parameters = perspective(30 + ++slider % 10);
        parameters.SetValueForKey("CropActive", false);
        target->SetParameters(parameters);
        Size size;
        target->ComputeScaledOutputSize(kScale, size);
        PixelData ours = makePixels(size);
        target->ComputeScaledOutputImage(ours, kScale, nullptr);
    };
    compare(
        "preview", preview, [&] { warpBarely(MatrixOf(small), MatrixOf(theirs), matrix); }, 40);
}

void correctFile(const std::string &from, const std::string &to, const Dictionary &parameters)
{
    Agent agent(LoadFullImage(from, {}, nullptr));
    Target *const target = agent.AddTarget("file", CorrectionMode::Save, parameters);
    ThreadGraph graph;
    std::string message;
    agent.ScheduleProcess("file", 0, message, graph);
    graph.Run(nullptr);
    const auto image = target->GetOutputImage();
    image->SaveDeduceFormat(to, {{kImageSaveOptionJPEGQuality, kQuality}}, image->GetMetadata(),
                            nullptr);
}

// Opening, correcting and saving, with perspective set by hand and found by the engine.
void compareFiles(const PixelData &photograph)
{
    const TemporaryFolder folder;
    const std::string source = folder.path / "source.jpg";
    const std::string result = folder.path / "result.jpg";
    encodeBarely(photograph, source);

    Agent agent(LoadInfoImage(source, {}, nullptr));
    Target *const target = agent.AddTarget(CorrectionMode::Save, perspective());
    const cv::Mat matrix = matrixToStored(*target);
    Size size;
    target->ComputeScaledOutputSize(0, size);
    PixelData warped = makePixels(size);
    const auto ours = [&](const Dictionary &parameters) {
        std::filesystem::remove(result); // replacing it would count the flush to the disk
        correctFile(source, result, parameters);
    };
    const auto theirs = [&] {
        warpBarely({kHeight, kWidth, CV_8UC3, decodeBarely(source)}, MatrixOf(warped), matrix);
        encodeBarely(warped, folder.path / "bare.jpg");
    };
    compare(
        "file", [&] { ours(perspective()); }, theirs);
    compare(
        "auto", [&] { ours(automatic()); }, theirs);
}

} // namespace

int main()
{
    const std::string shapes = "/Resources/BlurShapes.lua";
    Engine::Initialize(
        {{}, std::filesystem::read_symlink("/proc/self/exe").parent_path().string() + shapes});
    const std::shared_ptr<PixelData> photograph = makePhotograph();
    {
        Agent agent(CreateImageFromPixelData(photograph));
        const cv::Mat source = MatrixOf(*photograph);
        compareFullSize("perspective", agent, source, perspective());
        compareFullSize("all", agent, source, everything());
        compareFullSize("miniature", agent, source, miniature());
        comparePreview(agent);
    }
    compareFiles(*photograph);
    Engine::Finalize();
}

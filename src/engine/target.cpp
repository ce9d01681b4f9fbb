#include "agent.h"

#include "framework/exception.h"
#include "framework/imagejob.h"
#include "parameternames.h"
#include "renderer.h"
#include "targetdata.h"

#include <opencv2/core.hpp>

#include <new>

namespace Juv {

namespace {

// What libraries throw leaves the engine as its own exception.
template <typename Function>
auto guarded(Function function)
{
    try {
        return function();
    } catch (const cv::Exception &failure) {
        throw Exception("A picture could not be computed", failure.what());
    } catch (const std::bad_alloc &) {
        throw ImageError(ImageStatusCode::TooLarge);
    }
}

const char *nameOf(AutoStatus status)
{
    switch (status) {
    case AutoStatus::Ok:
        return Names::Ok;
    case AutoStatus::NotEnoughLines:
        return Names::NotEnoughLines;
    case AutoStatus::NotEnoughVerticalLines:
        return Names::NotEnoughVerticalLines;
    case AutoStatus::NotEnoughHorizontalLines:
        return Names::NotEnoughHorizontalLines;
    case AutoStatus::Disabled:
        return Names::DisabledWithKeystoningAuto;
    }
    return "";
}

Value fromPoints(const std::vector<PointD> &points)
{
    ValueArray array;
    for (const PointD point : points) {
        array.Append(point.x);
        array.Append(point.y);
    }
    return array;
}

} // namespace

Target::Target(std::unique_ptr<Data> data) : m_data(std::move(data)) {}

Target::~Target() = default;

const std::string &Target::Name() const
{
    return m_data->name;
}

CorrectionMode Target::Mode() const
{
    return m_data->mode;
}

const Dictionary &Target::Parameters() const
{
    return m_data->parameters;
}

bool Target::SetParameters(const Dictionary &parameters)
{
    m_data->parameters = parameters;
    m_data->isPrepared = false;
    return true;
}

bool Target::EnsurePrepared(unsigned int)
{
    return guarded([this] { return m_data->prepare(); });
}

bool Target::Data::prepare()
{
    GeometryFacts facts = picture->facts();
    const bool isSameLens = facts.lensCoefficients == lensCoefficients;
    if (isPrepared && isSameLens)
        return solved.geometry != nullptr;
    Corrections wanted = Corrections::fromParameters(parameters);
    if (solved.geometry && isSameLens && wanted == corrections) {
        isPrepared = true;
        return true;
    }
    if (wanted.warpGrids != corrections.warpGrids)
        warp = WarpMap::fromGrids(wanted.warpGrids, facts.size);
    isPrepared = false; // should it fail on the way
    corrections = std::move(wanted);
    lensCoefficients = facts.lensCoefficients;
    facts.warp = warp;
    solved = {};
    solved = SolveGeometry(corrections, facts, *picture);
    isPrepared = true;
    return solved.geometry != nullptr;
}

TargetStatus Target::GetError(unsigned int, Progress *)
{
    if (EnsurePrepared())
        return {};
    return {TargetStatusCode::Geometry, "These lines can't be straightened: they would meet in the "
                                        "picture or very near to it."};
}

bool Target::ComputeScaledOutputSize(unsigned int scale, Size &size)
{
    if (!EnsurePrepared())
        return false;
    const Size full = m_data->solved.geometry->output;
    size = {ScaledLength(full.width, scale), ScaledLength(full.height, scale)};
    return true;
}

bool Target::ComputeScaledDownOutputRect(unsigned int scale, const Rect &fullRect, Rect &scaledRect)
{
    if (!EnsurePrepared())
        return false;
    const Size full = m_data->solved.geometry->output;
    Rect rect = fullRect;
    rect.Intersect({0, 0, full.width, full.height});
    if (rect.IsEmpty())
        return false;
    scaledRect.x = rect.x >> scale;
    scaledRect.y = rect.y >> scale;
    scaledRect.width = ScaledLength(rect.x + rect.width, scale) - scaledRect.x;
    scaledRect.height = ScaledLength(rect.y + rect.height, scale) - scaledRect.y;
    return true;
}

bool Target::ComputeScaledOutputImage(PixelData &pixels, unsigned int scale, Progress *progress)
{
    const Size full = EnsurePrepared() ? m_data->solved.geometry->output : Size{};
    return ComputeScaledOutputSubImage(pixels, scale, {0, 0, full.width, full.height}, progress);
}

bool Target::ComputeScaledOutputSubImage(PixelData &pixels, unsigned int scale,
                                         const Rect &fullRect, Progress *progress)
{
    Rect rect;
    if (pixels.Status() != 0 || !m_data->picture->hasPixels() ||
        !ComputeScaledDownOutputRect(scale, fullRect, rect) || rect.width != pixels.Width() ||
        rect.height != pixels.Height())
        return false;
    return guarded(
        [&] { return Render(m_data->renderJob(scale), rect.x, rect.y, pixels, progress); });
}

RenderJob Target::Data::renderJob(unsigned int scale) const
{
    const bool isShown = mode != CorrectionMode::Save; // saved pixels keep the picture's profile
    return {picture, solved.geometry, corrections.blur,
            isShown ? corrections.output.displayProfile : std::nullopt, scale};
}

Dictionary Target::GetOutputParams(unsigned int, bool refresh)
{
    if (refresh) {
        m_data->isPrepared = false;
        m_data->solved = {};
    }
    EnsurePrepared();
    const SolvedGeometry &solved = m_data->solved;
    Dictionary parameters;
    if (solved.geometry) {
        const auto &crop = solved.automaticCrop;
        parameters.SetValueForKey(Names::CropRectAuto,
                                  ValueArray{crop[0], crop[1], crop[2], crop[3]});
        parameters.SetValueForKey(Names::Geometry, solved.geometry->toValues());
    }
    if (solved.perspectiveStatus)
        parameters.SetValueForKey(Names::KeystoningAutoStatus, nameOf(*solved.perspectiveStatus));
    if (!solved.perspectivePoints.empty())
        parameters.SetValueForKey(Names::KeystoningPoints, fromPoints(solved.perspectivePoints));
    if (solved.horizonStatus)
        parameters.SetValueForKey(Names::HorizonAutoStatus, nameOf(*solved.horizonStatus));
    if (solved.horizonStatus == AutoStatus::Ok)
        parameters.SetValueForKey(Names::KeystoningHorizon, solved.horizon);
    return parameters;
}

std::shared_ptr<const TileImage> Target::GetOutputImage(unsigned int) const
{
    return m_data->output;
}

bool Target::Data::renderOutput(unsigned int scale, Progress *progress)
{
    return guarded([&] {
        output = nullptr;
        if (!prepare() || !picture->hasPixels())
            return false;
        const Size full = solved.geometry->output;
        const auto pixels = std::make_shared<PixelData>(
            picture->image().SampleType(), SampleLayout::kRgb, ScaledLength(full.width, scale),
            ScaledLength(full.height, scale));
        if (pixels->Status() != 0)
            throw std::bad_alloc();
        if (!Render(renderJob(scale), 0, 0, *pixels, progress))
            return false;
        output = CreateImageFromPixelData(pixels, picture->image().GetColorSpace(),
                                          picture->image().GetMetadata());
        return output != nullptr;
    });
}

} // namespace Juv

#include "coordconverter.h"

#include "agent.h"
#include "parameternames.h"
#include "picturegeometry.h"

#include <algorithm>
#include <string_view>

namespace Juv {

namespace {

class Converter : public ICoordConverter
{
public:
    explicit Converter(std::shared_ptr<const PictureGeometry> geometry)
        : m_geometry(std::move(geometry))
    {
    }

    bool Project(const char *fromImage, double x, double y, const char *toImage, double &outX,
                 double &outY, const SkippedCorrections &skipped) const override
    {
        const auto from = sizeOf(fromImage);
        const auto to = sizeOf(toImage);
        PointD point{x, y};
        if (!from || !to || !IsFinite(point))
            return false;
        const bool isWarpSkipped =
            std::find(skipped.begin(), skipped.end(), kGridWarpingCorrection) != skipped.end();
        const auto warp =
            isWarpSkipped ? PictureGeometry::Warp::Without : PictureGeometry::Warp::With;
        if (from != to)
            point = from == &m_geometry->stored ? m_geometry->toOutput(point, warp)
                                                : m_geometry->toStored(point, warp);
        outX = point.x;
        outY = point.y;
        return IsFinite(point);
    }

    bool ProjectNormalized(const char *fromImage, double x, double y, const char *toImage,
                           double &outX, double &outY,
                           const SkippedCorrections &skipped) const override
    {
        const Size *const from = sizeOf(fromImage);
        const Size *const to = sizeOf(toImage);
        if (!from || !to ||
            !Project(fromImage, x * from->width, y * from->height, toImage, outX, outY, skipped))
            return false;
        outX /= to->width;
        outY /= to->height;
        return true;
    }

private:
    // Its address identifies the image; null for an unknown one.
    const Size *sizeOf(const char *image) const
    {
        const std::string_view name = image ? image : "";
        return name == kInputImage    ? &m_geometry->stored
               : name == kOutputImage ? &m_geometry->output
                                      : nullptr;
    }

    std::shared_ptr<const PictureGeometry> m_geometry;
};

} // namespace

std::unique_ptr<ICoordConverter>
Target::GetCoordConverterFromOutputParams(const Dictionary &outputParameters)
{
    auto geometry = PictureGeometry::fromValues(
        outputParameters.GetValueForKey(Names::Geometry).AsDictionary());
    return geometry ? std::make_unique<Converter>(std::move(geometry)) : nullptr;
}

} // namespace Juv

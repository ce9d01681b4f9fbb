#include "sharedpicture.h"

#include "framework/pixelmatrix.h"
#include "linefinder.h"
#include "matrices.h"
#include "warper.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>
#include <new>

namespace Juv {

namespace {

constexpr int kSearchSize = 1000; // pixels, enough for every line that matters

} // namespace

// Gets the pixels only once, as the image is locked while it makes its reduced levels.
SharedPicture::SharedPicture(ImagePtr image)
    : m_image(std::move(image)), m_pixels(m_image->Pixels())
{
    // A thumbnail has fewer pixels than the file.
    m_facts.size = m_pixels ? Size{m_pixels->Width(), m_pixels->Height()} : m_image->Size();
    m_facts.focalLength35 = m_image->GetMetadata()->FocalLength35mm();
}

SharedPicture::SharedPicture(const SharedPicture &other)
    : PictureContent(), m_image(other.m_image), m_pixels(other.m_pixels)
{
    const std::lock_guard lock(other.m_mutex);
    m_module = other.m_module;
    m_facts = other.m_facts;
}

GeometryFacts SharedPicture::facts() const
{
    const std::lock_guard lock(m_mutex);
    return m_facts;
}

CalibrationModulePtr SharedPicture::module() const
{
    const std::lock_guard lock(m_mutex);
    return m_module;
}

void SharedPicture::setModule(CalibrationModulePtr module, const Exif *exif)
{
    std::vector<double> coefficients;
    if (module)
        coefficients = module->RadialCoefficients(exif);
    const std::lock_guard lock(m_mutex);
    m_facts.lensCoefficients = std::move(coefficients);
    m_module = std::move(module);
}

const FoundLines &SharedPicture::foundLines() const
{
    std::call_once(m_linesFound, [this] { m_lines = search(); });
    return m_lines;
}

PictureDetails SharedPicture::details() const
{
    std::call_once(m_detailsFound, [this] {
        if (m_pixels)
            m_details = FindDetails(*m_pixels);
    });
    return m_details;
}

FoundLines SharedPicture::search() const
{
    if (!m_pixels)
        return {};
    const Size stored = facts().size;
    const double shrink =
        std::min(1.0, double(kSearchSize) / std::max(stored.width, stored.height));
    const Rect whole{0, 0, std::max(1, int(stored.width * shrink)),
                     std::max(1, int(stored.height * shrink))};
    PixelData pixels(SampleType::kUInt8, SampleLayout::kRgb, whole.width, whole.height);
    if (pixels.Status() != 0)
        throw std::bad_alloc();

    // Twice as large and then reduced by half, it is read as fast as a preview.
    constexpr int kScale = 1;
    const auto geometry = std::make_shared<PictureGeometry>();
    geometry->stored = stored;
    geometry->canvas = geometry->output = {whole.width << kScale, whole.height << kScale};
    geometry->plane = PlaneMap(Plain(Scaling(double(geometry->output.width) / stored.width,
                                             double(geometry->output.height) / stored.height) *
                                     Moving(stored.width / 2.0, stored.height / 2.0)));
    Warper(*m_image, geometry, kScale, whole).read(0, 0, pixels);

    cv::Mat grey;
    cv::cvtColor(MatrixOf(pixels), grey, cv::COLOR_RGB2GRAY);
    return FindLines(grey, stored);
}

std::shared_ptr<const DisplayColors>
SharedPicture::displayColors(const std::string &profile, SampleType type, SampleLayout layout) const
{
    const std::lock_guard lock(m_colorMutex);
    for (const Colors &known : m_colors) {
        if (known.profile == profile && known.type == type && known.layout == layout)
            return known.colors;
    }
    m_colors.push_back({profile, type, layout,
                        DisplayColors::between(*m_image->GetColorSpace(), profile, type, layout)});
    return m_colors.back().colors;
}

} // namespace Juv

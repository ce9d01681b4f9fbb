#include "sharedpicture.h"

#include "linefinder.h"
#include "parallel.h"
#include "warper.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>

namespace Juv {

namespace {

constexpr int kSearchSize = 1000; // pixels, enough for every line that matters

} // namespace

// The picture is asked once: while it makes its reduced levels, it lets nobody else in.
SharedPicture::SharedPicture(ImagePtr image) : m_image(std::move(image))
{
    const auto pixels = m_image->Pixels(); // a thumbnail's are fewer than the file has
    m_hasPixels = pixels != nullptr;
    m_facts.size = pixels ? Size{pixels->Width(), pixels->Height()} : m_image->Size();
    m_facts.focalLength35 = m_image->GetMetadata()->FocalLength35mm();
}

PictureFacts SharedPicture::facts() const
{
    PictureFacts facts = m_facts;
    facts.module = module();
    return facts;
}

CalibrationModulePtr SharedPicture::module() const
{
    const std::lock_guard lock(m_mutex);
    return m_module;
}

void SharedPicture::setModule(CalibrationModulePtr module)
{
    const std::lock_guard lock(m_mutex);
    m_module = std::move(module);
}

Lines SharedPicture::lines(const LensParameters &lens, const PictureGeometry &lensOnly) const
{
    const CalibrationModulePtr module = this->module();
    const std::lock_guard lock(m_searchMutex);
    if (m_found.lines && m_found.lens == lens && m_found.module == module)
        return m_found.lines;

    const Size canvas = lensOnly.canvas;
    const double shrink =
        std::min(1.0, double(kSearchSize) / std::max(canvas.width, canvas.height));
    const auto small = std::make_shared<PictureGeometry>(lensOnly);
    small->output = {std::max(1, int(canvas.width * shrink)),
                     std::max(1, int(canvas.height * shrink))};
    Matrix3 matrix = lensOnly.plane.matrix();
    for (int i = 0; i < 3; ++i) {
        matrix[i] *= double(small->output.width) / canvas.width;
        matrix[3 + i] *= double(small->output.height) / canvas.height;
    }
    small->plane = PlaneMap(matrix);

    PixelData pixels(SampleType::kUInt8, SampleLayout::kRgb, small->output.width,
                     small->output.height);
    if (pixels.Status() != 0 || !m_hasPixels)
        return std::make_shared<std::vector<LineSegment>>();
    Warper(*m_image, small, 0, {0, 0, pixels.Width(), pixels.Height()}).read(0, 0, pixels);
    cv::Mat grey;
    cv::cvtColor(
        cv::Mat(pixels.Height(), pixels.Width(), CV_8UC3, pixels.Buffer(), pixels.BytesPerLine()),
        grey, cv::COLOR_RGB2GRAY);

    cv::Mat mask;
    if (!small->lens.isIdentity()) {
        mask = cv::Mat::zeros(grey.size(), CV_8U);
        for (int y = 0; y < mask.rows; ++y) {
            for (int x = 0; x < mask.cols; ++x) {
                const PointD place = small->toStored({x + 0.5, y + 0.5});
                mask.at<uint8_t>(y, x) = place.x > 0 && place.y > 0 &&
                                         place.x < small->stored.width &&
                                         place.y < small->stored.height;
            }
        }
    }
    m_found = {lens, module,
               std::make_shared<std::vector<LineSegment>>(FindLines(grey, canvas, mask))};
    return m_found.lines;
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

#pragma once

#include "calibrationmodule.h"
#include "displaycolors.h"
#include "framework/image.h"
#include "geometrysolver.h"

#include <memory>
#include <mutex>

namespace Juv {

/// A picture with what was found out about it, shared by all renderings of one agent.
class SharedPicture : public PictureContent
{
public:
    explicit SharedPicture(ImagePtr image);
    /// Keeps the module, but searches the picture again for lines and details.
    SharedPicture(const SharedPicture &other);

    const Image &image() const { return *m_image; }
    bool hasPixels() const { return m_pixels != nullptr; }
    GeometryFacts facts() const;

    CalibrationModulePtr module() const;
    /// The EXIF data selects one of the module's calibrations; it may be missing.
    void setModule(CalibrationModulePtr module, const Exif *exif);

    const std::vector<LineSegment> &lines() const override { return foundLines().lines; }
    const std::vector<LineSegment> &allLines() const override { return foundLines().allLines; }
    PictureDetails details() const override;
    /// Null when the colours can stay as they are.
    std::shared_ptr<const DisplayColors> displayColors(const std::string &profile, SampleType type,
                                                       SampleLayout layout) const;

private:
    struct Colors
    {
        std::string profile;
        SampleType type;
        SampleLayout layout;
        std::shared_ptr<const DisplayColors> colors;
    };

    const FoundLines &foundLines() const;
    FoundLines search() const;

    const ImagePtr m_image;
    const std::shared_ptr<const PixelData> m_pixels;

    mutable std::mutex m_mutex; // guards the module and what follows from it
    CalibrationModulePtr m_module;
    GeometryFacts m_facts;

    mutable std::once_flag m_linesFound;
    mutable FoundLines m_lines;

    mutable std::once_flag m_detailsFound;
    mutable PictureDetails m_details;

    mutable std::mutex m_colorMutex;
    mutable std::vector<Colors> m_colors;
};

} // namespace Juv

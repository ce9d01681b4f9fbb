#pragma once

#include "framework/image.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Juv {

class CalibrationModule;
using CalibrationModulePtr = std::shared_ptr<const CalibrationModule>;

/// The measured distortion of lenses on a camera body, read from a small text file.
class CalibrationModule
{
public:
    /// The index takes a single one of the file's calibrations.
    explicit CalibrationModule(std::string path, std::optional<int> index = {});

    /// False when the file can't be read or isn't one of ours.
    bool Load();
    /// Whether the module has the camera, lens and focal length of this capture.
    bool ValidateImage(const Exif &exif, const Image &image) const;

    const std::string &Path() const { return m_path; }

    /// The file's own, for example who measured the lenses.
    const std::string &Description() const { return m_description; }
    /// The names in the file; empty for any.
    struct Lens
    {
        std::string body;
        std::string lens; ///< that was measured, which may be another one than was used
    };
    // Of the calibration that fits the capture, or of the first one when none does.
    Lens LensOf(const Exif *exif = nullptr) const;
    /// Of the polynomial d = u (1 + k1 u + k2 u^2 ...), radius 1 at half the diagonal.
    std::vector<double> RadialCoefficients(const Exif *exif = nullptr) const;

private:
    struct Calibration
    {
        std::string body;
        std::string lens;
        std::string measuredLens; // when it has another name
        double focalLength = 0.0;
        std::vector<double> radial;    // of u^2, u^4 ...
        std::vector<double> oddRadial; // of u, u^3 ...

        void set(const std::string &key, const std::string &value);
        bool isSound() const;
        bool fits(const Exif &exif) const;
    };
    const Calibration *calibrationOf(const Exif *exif) const;

    std::string m_path;
    std::optional<int> m_index;
    std::string m_description;
    std::vector<Calibration> m_calibrations;
};

} // namespace Juv

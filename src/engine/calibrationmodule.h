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
    /// Of the odd polynomial d = u (1 + k1 u^2 + k2 u^4 ...), radius 1 at half the diagonal. Those
    /// that were measured for the capture; the first ones when there are none or it is unknown.
    std::vector<double> RadialCoefficients(const Exif *exif = nullptr) const;

private:
    struct Calibration
    {
        std::string body;
        std::string lens;
        double focalLength = 0.0;
        std::vector<double> radial;

        bool isSound() const;
        bool fits(const Exif &exif) const;
    };

    std::string m_path;
    std::optional<int> m_index;
    std::vector<Calibration> m_calibrations;
};

} // namespace Juv

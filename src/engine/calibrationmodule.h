#pragma once

#include "framework/image.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Juv {

class CalibrationModule;
using CalibrationModulePtr = std::shared_ptr<const CalibrationModule>;

/// The measured distortion of one lens on one camera body, read from a small text file.
class CalibrationModule
{
public:
    /// The index chooses among several calibrations in one file; none takes the first.
    explicit CalibrationModule(std::string path, std::optional<int> index = {});

    /// False when the file can't be read or isn't one of ours.
    bool Load();
    /// Whether the module was made for the camera, lens and focal length of this capture.
    bool ValidateImage(const Exif &exif, const Image &image) const;

    const std::string &Path() const { return m_path; }
    const std::string &Body() const { return m_body; }
    const std::string &Lens() const { return m_lens; }
    double FocalLength() const { return m_focalLength; }
    /// Of the odd polynomial d = u (1 + k1 u^2 + k2 u^4 ...), radius 1 at half the diagonal.
    const std::vector<double> &RadialCoefficients() const { return m_radial; }

private:
    std::string m_path;
    std::optional<int> m_index;
    std::string m_body;
    std::string m_lens;
    double m_focalLength = 0.0;
    std::vector<double> m_radial;
};

} // namespace Juv

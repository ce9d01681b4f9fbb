#pragma once

#include "framework/value.h"
#include "keystoning.h"
#include "points.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace Juv {

// What the engine's parameters ask for, read once and checked. Whatever is off or absent has its
// neutral value, so that equal structs mean equal pictures.

enum class Distortion { Off, Auto, Barrel, Pincushion, Fisheye };
enum class Anamorphosis { Off, Cylindrical, Spherical };
/// Which lines an automatic correction straightens.
enum class AutoLines { Full, Vertical, Horizontal };

struct PerspectiveParameters
{
    std::optional<AutoLines> automatic; ///< otherwise the points decide
    KeystoningTool tool = KeystoningTool::FourLines;
    std::vector<PointD> points; ///< fractions of the undistorted picture
    bool isSideways = false;    ///< these lines were chosen in a picture shown turned by a quarter
    double upDown = 0.0;
    double leftRight = 0.0;
    double blending = 1.0;
    double ratio = 1.0; ///< above 1 makes the picture taller
    double scale = 1.0;
    bool keepsSize = false; ///< the result takes the size of the source
    double horizon = 0.0;   ///< degrees clockwise
    double horizonBase = 0.0;
    bool autoHorizon = false;
    bool isHorizonSideways = false; ///< as above

    // By how much ratio and scale enlarge the picture in the end
    double growthAcross() const { return 1 / (blending / scale + 1 - blending); }
    double growthDown() const { return 1 / (blending / (scale * ratio) + 1 - blending); }

    bool operator==(const PerspectiveParameters &) const = default;
};

struct LensParameters
{
    Distortion distortion = Distortion::Off;
    double distortionStrength = 0.0;
    Anamorphosis anamorphosis = Anamorphosis::Off;
    double horizontal = 0.0;
    double vertical = 0.0;
    double radial = 0.0;
    bool keepsRatio = false;
    bool keepsAll = true; ///< otherwise the largest frame without empty corners

    bool operator==(const LensParameters &) const = default;
};

struct BlurGradient
{
    double level = 0.0; ///< 0 to 1
    PointD sharp;       ///< fractions of the corrected picture before the crop
    PointD blurred;

    bool operator==(const BlurGradient &) const = default;
};

struct BlurParameters
{
    std::array<BlurGradient, 2> gradients;
    std::string shape;

    bool operator==(const BlurParameters &) const = default;
};

struct CropParameters
{
    bool automatic = false;
    std::array<double, 4> rect{0, 0, 1, 1}; ///< x, y, width, height as fractions
    double ratio = 0.0;                     ///< 0 is the picture's own, below 0 any

    bool operator==(const CropParameters &) const = default;
};

struct OutputParameters
{
    int orientation = 1; ///< 1 to 8
    int longerSide = 0;  ///< 0 for no limit
    /// A file, empty for sRGB; none when the pixels keep the profile of the source.
    std::optional<std::string> displayProfile;

    bool operator==(const OutputParameters &) const = default;
};

struct Corrections
{
    LensParameters lens;
    PerspectiveParameters perspective;
    std::optional<BlurParameters> blur;
    Dictionary warpGrids; ///< empty without a warp
    CropParameters crop;
    OutputParameters output;

    static Corrections fromParameters(const Dictionary &parameters);
    bool operator==(const Corrections &) const = default;
};

} // namespace Juv

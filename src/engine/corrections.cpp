#include "corrections.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace Juv {

namespace {

constexpr std::string_view kDefaultShape = "Circular_medium";
constexpr std::string_view kOrientations[] = {
    "None", "HorizontalFlip",        "180CW", "VerticalFlip", "270CWAndHorizontalFlip",
    "90CW", "90CWAndHorizontalFlip", "270CW"};

/// Reads parameters that may be absent, of another kind or out of range.
class Reader
{
public:
    explicit Reader(const Dictionary &parameters) : m_parameters(parameters) {}

    const Value &value(std::string_view key) const { return m_parameters.GetValueForKey(key); }
    bool isOn(std::string_view key) const { return value(key).AsBool(); }

    double number(std::string_view key, double neutral, double lowest, double highest) const
    {
        const Value &found = value(key);
        const double number = found.IsNumber() ? found.AsDouble() : neutral;
        return std::isfinite(number) ? std::clamp(number, lowest, highest) : neutral;
    }

    std::string oneOf(std::string_view key, std::initializer_list<std::string_view> known,
                      std::string_view neutral = {}) const
    {
        const std::string &text = value(key).AsString();
        const bool isKnown = std::find(known.begin(), known.end(), text) != known.end();
        return isKnown ? text : std::string(neutral);
    }

    std::vector<double> numbers(std::string_view key) const
    {
        const ValueArray &values = value(key).AsValueArray();
        std::vector<double> numbers(values.Count());
        for (size_t i = 0; i < numbers.size(); ++i) {
            numbers[i] = values[i].AsDouble();
            if (!std::isfinite(numbers[i]))
                return {};
        }
        return numbers;
    }

    std::vector<PointD> points(std::string_view key) const
    {
        const std::vector<double> coordinates = numbers(key);
        std::vector<PointD> points;
        for (size_t i = 0; i + 1 < coordinates.size(); i += 2)
            points.push_back({coordinates[i], coordinates[i + 1]});
        return points;
    }

private:
    const Dictionary &m_parameters;
};

LensParameters readLens(const Reader &reader)
{
    LensParameters lens;
    if (reader.isOn("DistortionActive")) {
        lens.distortion =
            reader.oneOf("DistortionType", {"Auto", "Barrel", "Pincushion", "Fisheye"});
        lens.distortionStrength = reader.number("DistortionIntensity", 1, 0, 1);
    }
    if (lens.distortionStrength == 0)
        lens.distortion.clear();
    if (reader.isOn("AnamorphosisActive"))
        lens.anamorphosis = reader.oneOf("AnamorphosisType", {"Cylindrical", "Spherical"});
    if (lens.anamorphosis == "Cylindrical") {
        lens.horizontal = reader.number("AnamorphosisHorizontal", 100, 0, 200) / 100;
        lens.vertical = reader.number("AnamorphosisVertical", 0, 0, 200) / 100;
    }
    if (lens.anamorphosis == "Spherical")
        lens.radial = reader.number("AnamorphosisRadial", 150, 0, 200) / 100;

    if (!lens.distortion.empty() || !lens.anamorphosis.empty()) {
        const Value &keepsAll = reader.value("DistortionAnamorphosisKeepEntireImage");
        lens.keepsAll = !keepsAll.IsBool() || keepsAll.AsBool();
        lens.keepsRatio = reader.isOn("DistortionKeepRatio");
    }
    return lens;
}

PerspectiveParameters readPerspective(const Reader &reader)
{
    PerspectiveParameters perspective;
    if (!reader.isOn("KeystoningActive"))
        return perspective;

    perspective.mode =
        reader.oneOf("KeystoningMode", {"Parallel", "Rectangle", "FourLines", "Auto"});
    if (perspective.mode == "Auto") {
        perspective.autoMode =
            reader.oneOf("KeystoningAutoMode", {"Full", "Vertical", "Horizontal"}, "Full");
    } else if (!perspective.mode.empty()) {
        perspective.points = reader.points("KeystoningPoints");
    }
    if (perspective.mode != "Auto" && perspective.points.empty())
        perspective.mode.clear();

    const double ratio = reader.number("KeystoningHVRatio", 0, -100, 100) / 100;
    perspective.ratio = ratio < 0 ? 1 / (1 - ratio) : 1 + ratio;
    perspective.upDown = reader.number("KeystoningUpDown", 0, -125, 125);
    perspective.leftRight = reader.number("KeystoningLeftRight", 0, -125, 125);
    perspective.blending = reader.number("KeystoningBlendingIntensity", 100, 0, 100) / 100;
    perspective.scale = reader.number("KeystoningScale", 100, 10, 1000) / 100;
    perspective.keepsSize = reader.isOn("KeystoningKeepOriginalSize");

    if (reader.isOn("KeystoningHorizonActive")) {
        perspective.autoHorizon = reader.isOn("KeystoningHorizonAuto");
        if (!perspective.autoHorizon)
            perspective.horizon = reader.number("KeystoningHorizon", 0, -90, 90);
        if (!perspective.mode.empty())
            perspective.horizonBase = reader.number("KeystoningHorizonBase", 0, -90, 90);
    }
    return perspective;
}

std::optional<BlurParameters> readBlur(const Reader &reader)
{
    if (!reader.isOn("TiltShiftActive"))
        return {};
    BlurParameters blur;
    blur.shape = reader.oneOf(
        "TiltShiftBlurShapeID",
        {"Circular_soft", "Circular_medium", "Circular_sharp", "6_Blades", "8_Blades", "9_Blades"},
        kDefaultShape);
    const char *const keys[] = {"TiltShiftGradient1", "TiltShiftGradient2"};
    for (size_t i = 0; i < blur.gradients.size(); ++i) {
        const Reader gradient(reader.value(keys[i]).AsDictionary());
        const std::vector<PointD> sharp = gradient.points("NoCorrectionPoint");
        const std::vector<PointD> blurred = gradient.points("FullCorrectionPoint");
        if (sharp.size() == 1 && blurred.size() == 1)
            blur.gradients[i] = {gradient.number("BlurRadius", 0, 0, 100) / 100, sharp[0],
                                 blurred[0]};
    }
    const auto isNothing = [](const BlurGradient &gradient) { return gradient.level == 0; };
    if (std::all_of(blur.gradients.begin(), blur.gradients.end(), isNothing))
        return {};
    return blur;
}

CropParameters readCrop(const Reader &reader)
{
    CropParameters crop;
    crop.ratio = reader.number("CropRatio", 0, -1, 1000);
    crop.active = reader.isOn("CropActive");
    if (!crop.active)
        return crop;
    crop.automatic = reader.isOn("CropAuto");
    const std::vector<double> rect = reader.numbers("CropRect");
    if (!crop.automatic && rect.size() == crop.rect.size())
        std::copy(rect.begin(), rect.end(), crop.rect.begin());
    return crop;
}

OutputParameters readOutput(const Reader &reader)
{
    OutputParameters output;
    const std::string &name = reader.value("OutputOrientation").AsString();
    const auto found = std::find(std::begin(kOrientations), std::end(kOrientations), name);
    if (found != std::end(kOrientations))
        output.orientation = 1 + static_cast<int>(found - std::begin(kOrientations));

    const std::string &unit = reader.value("OutputSizeUnit").AsString();
    if (unit.empty() || unit == "px")
        output.longerSide = static_cast<int>(reader.number("OutputSize", 0, 0, 1e6));

    const std::string &display = reader.value("DisplayICCProfile").AsString();
    if (reader.value("OutputICCProfile").AsString() == "Original" || display.empty())
        return output;
    output.displayProfile =
        display == "Custom" ? reader.value("DisplayICCProfilePath").AsString() : std::string();
    return output;
}

} // namespace

Corrections Corrections::fromParameters(const Dictionary &parameters)
{
    const Reader reader(parameters);
    Corrections corrections;
    corrections.lens = readLens(reader);
    corrections.perspective = readPerspective(reader);
    corrections.blur = readBlur(reader);
    if (reader.isOn("GridWarpingActive"))
        corrections.warpGrids = reader.value("GridWarpingGrids").AsDictionary();
    corrections.crop = readCrop(reader);
    corrections.output = readOutput(reader);
    return corrections;
}

} // namespace Juv

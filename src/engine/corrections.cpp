#include "corrections.h"

#include "framework/orientation.h"
#include "parameternames.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace Juv {

namespace {

constexpr std::string_view kShapes[] = {Names::Circular_soft,  Names::Circular_medium,
                                        Names::Circular_sharp, Names::SixBlades,
                                        Names::EightBlades,    Names::NineBlades};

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

    template <typename Meaning>
    Meaning oneOf(std::string_view key,
                  std::initializer_list<std::pair<std::string_view, Meaning>> words,
                  Meaning neutral) const
    {
        const std::string &text = value(key).AsString();
        const auto found = std::find_if(words.begin(), words.end(),
                                        [&](const auto &word) { return word.first == text; });
        return found == words.end() ? neutral : found->second;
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
    if (reader.isOn(Names::DistortionActive)) {
        lens.distortion = reader.oneOf(Names::DistortionType,
                                       {{Names::Auto, Distortion::Auto},
                                        {Names::Barrel, Distortion::Barrel},
                                        {Names::Pincushion, Distortion::Pincushion},
                                        {Names::Fisheye, Distortion::Fisheye}},
                                       Distortion::Off);
        lens.distortionStrength = reader.number(Names::DistortionIntensity, 1, 0, 1);
    }
    if (lens.distortionStrength == 0)
        lens.distortion = Distortion::Off;
    if (reader.isOn(Names::AnamorphosisActive))
        lens.anamorphosis = reader.oneOf(Names::AnamorphosisType,
                                         {{Names::Cylindrical, Anamorphosis::Cylindrical},
                                          {Names::Spherical, Anamorphosis::Spherical}},
                                         Anamorphosis::Off);
    if (lens.anamorphosis == Anamorphosis::Cylindrical) {
        lens.horizontal = reader.number(Names::AnamorphosisHorizontal, 100, 0, 200) / 100;
        lens.vertical = reader.number(Names::AnamorphosisVertical, 0, 0, 200) / 100;
    }
    if (lens.anamorphosis == Anamorphosis::Spherical)
        lens.radial = reader.number(Names::AnamorphosisRadial, 150, 0, 200) / 100;

    if (lens.distortion != Distortion::Off || lens.anamorphosis != Anamorphosis::Off) {
        const Value &keepsAll = reader.value(Names::DistortionAnamorphosisKeepEntireImage);
        lens.keepsAll = !keepsAll.IsBool() || keepsAll.AsBool();
        lens.keepsRatio = reader.isOn(Names::DistortionKeepRatio);
    }
    return lens;
}

PerspectiveParameters readPerspective(const Reader &reader, bool isShownSideways)
{
    PerspectiveParameters perspective;
    if (!reader.isOn(Names::KeystoningActive))
        return perspective;

    if (reader.value(Names::KeystoningMode).AsString() == Names::Auto) {
        perspective.automatic = reader.oneOf(
            Names::KeystoningAutoMode,
            {{Names::Vertical, AutoLines::Vertical}, {Names::Horizontal, AutoLines::Horizontal}},
            AutoLines::Full);
    } else if (const auto tool = reader.oneOf<std::optional<KeystoningTool>>(
                   Names::KeystoningMode,
                   {{Names::Parallel, KeystoningTool::Parallel},
                    {Names::Rectangle, KeystoningTool::Rectangle},
                    {Names::FourLines, KeystoningTool::FourLines}},
                   std::nullopt)) {
        perspective.points = reader.points(Names::KeystoningPoints);
        if (!perspective.points.empty())
            perspective.tool = *tool;
    }
    const bool hasLines = perspective.automatic || !perspective.points.empty();
    perspective.isSideways = hasLines && isShownSideways != reader.isOn(Names::KeystoningTurned);

    const double ratio = reader.number(Names::KeystoningHVRatio, 0, -100, 100) / 100;
    perspective.ratio = ratio < 0 ? 1 / (1 - ratio) : 1 + ratio;
    perspective.upDown = reader.number(Names::KeystoningUpDown, 0, -125, 125);
    perspective.leftRight = reader.number(Names::KeystoningLeftRight, 0, -125, 125);
    perspective.blending = reader.number(Names::KeystoningBlendingIntensity, 100, 0, 100) / 100;
    perspective.scale = reader.number(Names::KeystoningScale, 100, 10, 1000) / 100;
    perspective.keepsSize = reader.isOn(Names::KeystoningKeepOriginalSize);

    if (reader.isOn(Names::KeystoningHorizonActive)) {
        perspective.autoHorizon = reader.isOn(Names::KeystoningHorizonAuto);
        if (perspective.autoHorizon)
            perspective.isHorizonSideways =
                isShownSideways != reader.isOn(Names::KeystoningHorizonTurned);
        else
            perspective.horizon = reader.number(Names::KeystoningHorizon, 0, -90, 90);
        if (hasLines)
            perspective.horizonBase = reader.number(Names::KeystoningHorizonBase, 0, -90, 90);
    }
    return perspective;
}

std::optional<BlurParameters> readBlur(const Reader &reader)
{
    if (!reader.isOn(Names::TiltShiftActive))
        return {};
    BlurParameters blur;
    const std::string &shape = reader.value(Names::TiltShiftBlurShapeID).AsString();
    const bool isKnown =
        std::find(std::begin(kShapes), std::end(kShapes), shape) != std::end(kShapes);
    blur.shape = isKnown ? shape : Names::Circular_medium;
    const char *const keys[] = {Names::TiltShiftGradient1, Names::TiltShiftGradient2};
    for (size_t i = 0; i < blur.gradients.size(); ++i) {
        const Reader gradient(reader.value(keys[i]).AsDictionary());
        const std::vector<PointD> sharp = gradient.points(Names::NoCorrectionPoint);
        const std::vector<PointD> blurred = gradient.points(Names::FullCorrectionPoint);
        if (sharp.size() == 1 && blurred.size() == 1)
            blur.gradients[i] = {gradient.number(Names::BlurRadius, 0, 0, 100) / 100, sharp[0],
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
    crop.ratio = reader.number(Names::CropRatio, 0, -1, 1000);
    if (!reader.isOn(Names::CropActive))
        return crop;
    crop.automatic = reader.isOn(Names::CropAuto);
    const std::vector<double> rect = reader.numbers(Names::CropRect);
    if (!crop.automatic && rect.size() == crop.rect.size())
        std::copy(rect.begin(), rect.end(), crop.rect.begin());
    return crop;
}

OutputParameters readOutput(const Reader &reader)
{
    OutputParameters output;
    output.orientation =
        OrientationNumber(reader.value(Names::OutputOrientation).AsString()).value_or(1);

    const std::string &unit = reader.value(Names::OutputSizeUnit).AsString();
    if (unit.empty() || unit == "px")
        output.longerSide = static_cast<int>(reader.number(Names::OutputSize, 0, 0, 1e6));

    const std::string &display = reader.value(Names::DisplayICCProfile).AsString();
    if (reader.value(Names::OutputICCProfile).AsString() == Names::Original || display.empty())
        return output;
    output.displayProfile = display == Names::Custom
                                ? reader.value(Names::DisplayICCProfilePath).AsString()
                                : std::string();
    return output;
}

} // namespace

Corrections Corrections::fromParameters(const Dictionary &parameters)
{
    const Reader reader(parameters);
    Corrections corrections;
    corrections.output = readOutput(reader);
    corrections.lens = readLens(reader);
    corrections.perspective = readPerspective(reader, corrections.output.orientation > 4);
    corrections.blur = readBlur(reader);
    if (reader.isOn(Names::GridWarpingActive))
        corrections.warpGrids = reader.value(Names::GridWarpingGrids).AsDictionary();
    corrections.crop = readCrop(reader);
    return corrections;
}

} // namespace Juv

#include "calibrationmodule.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>

namespace Juv {

// A text file of lines "key = value". The first line names the format; each calibration starts with
// a line "[calibration]":
//
//     Juv calibration module 1
//     description = Measured by ACME
//     [calibration]
//     body = ACME A1
//     lens = ACME 24mm F2.8
//     focal length = 24
//     radial = 0.021 -0.004
//     odd radial = 0.0003
//
// The polynomial has the powers 2, 4 ... of "radial", and 1, 3 ... of "odd radial", which may be
// left out.

namespace {

constexpr std::string_view kFirstLine = "Juv calibration module 1";
constexpr std::string_view kSection = "[calibration]";
constexpr double kNearFocalLength = 0.05; // of the length itself
constexpr size_t kMostCoefficients = 8;

std::string trimmed(const std::string &text)
{
    const char *const blanks = " \t\r";
    const size_t first = text.find_first_not_of(blanks);
    return first == std::string::npos
               ? std::string()
               : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::vector<double> numbers(const std::string &text)
{
    std::istringstream stream(text);
    stream.imbue(std::locale::classic());
    std::vector<double> values;
    for (double value = 0; stream >> value;)
        values.push_back(value);
    return stream.eof() ? values : std::vector<double>();
}

std::string textOf(const Exif &exif, std::string_view key)
{
    return trimmed(TagAs<std::string>(exif.GetValue(key)).value_or(""));
}

bool isSame(const std::string &a, const std::string &b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return tolower(x) == tolower(y); });
}

} // namespace

CalibrationModule::CalibrationModule(std::string path, std::optional<int> index)
    : m_path(std::move(path)), m_index(index)
{
}

bool CalibrationModule::Load()
{
    m_calibrations.clear();
    std::ifstream file(m_path);
    std::string line;
    if (!std::getline(file, line) || trimmed(line) != kFirstLine)
        return false;

    std::string description;
    std::vector<Calibration> found;
    while (std::getline(file, line)) {
        line = trimmed(line);
        if (line == kSection)
            found.emplace_back();
        const size_t sign = line.find('=');
        if (sign == std::string::npos)
            continue;
        const std::string key = trimmed(line.substr(0, sign));
        const std::string value = trimmed(line.substr(sign + 1));
        if (!found.empty())
            found.back().set(key, value);
        else if (key == "description")
            description = value;
    }
    if (m_index) {
        if (*m_index < 0 || *m_index >= static_cast<int>(found.size()))
            return false;
        found = {found[*m_index]};
    }
    if (found.empty() || !std::ranges::all_of(found, &Calibration::isSound))
        return false;
    m_calibrations = std::move(found);
    m_description = description;
    return true;
}

bool CalibrationModule::ValidateImage(const Exif &exif, const Image &) const
{
    return std::any_of(m_calibrations.begin(), m_calibrations.end(),
                       [&](const Calibration &calibration) { return calibration.fits(exif); });
}

const CalibrationModule::Calibration *CalibrationModule::calibrationOf(const Exif *exif) const
{
    for (const Calibration &calibration : m_calibrations) {
        if (exif && calibration.fits(*exif))
            return &calibration;
    }
    return m_calibrations.empty() ? nullptr : &m_calibrations.front();
}

CalibrationModule::Lens CalibrationModule::LensOf(const Exif *exif) const
{
    const Calibration *const calibration = calibrationOf(exif);
    if (!calibration)
        return {};
    const std::string &measured = calibration->measuredLens;
    return {calibration->body, measured.empty() ? calibration->lens : measured};
}

std::vector<double> CalibrationModule::RadialCoefficients(const Exif *exif) const
{
    const Calibration *const calibration = calibrationOf(exif);
    if (!calibration)
        return {};
    const std::vector<double> &even = calibration->radial;
    const std::vector<double> &odd = calibration->oddRadial;
    std::vector<double> all(2 * std::max(even.size(), odd.size()));
    for (size_t i = 0; i < odd.size(); ++i)
        all[2 * i] = odd[i];
    for (size_t i = 0; i < even.size(); ++i)
        all[2 * i + 1] = even[i];
    return all;
}

void CalibrationModule::Calibration::set(const std::string &key, const std::string &value)
{
    if (key == "body")
        body = value;
    else if (key == "lens")
        lens = value;
    else if (key == "measured lens")
        measuredLens = value;
    else if (key == "focal length" && numbers(value).size() == 1)
        focalLength = numbers(value).front();
    else if (key == "radial")
        radial = numbers(value);
    else if (key == "odd radial")
        oddRadial = numbers(value);
}

bool CalibrationModule::Calibration::isSound() const
{
    const auto areSound = [](const std::vector<double> &values) {
        return values.size() <= kMostCoefficients &&
               std::all_of(values.begin(), values.end(),
                           [](double value) { return std::abs(value) < 10; });
    };
    return !radial.empty() && areSound(radial) && areSound(oddRadial);
}

bool CalibrationModule::Calibration::fits(const Exif &exif) const
{
    const std::string maker = textOf(exif, "Exif.Image.Make");
    const std::string model = textOf(exif, "Exif.Image.Model");
    if (!body.empty() && !isSame(body, model) && !isSame(body, maker + ' ' + model))
        return false;
    const std::string usedLens = textOf(exif, "Exif.Photo.LensModel");
    if (!lens.empty() && !usedLens.empty() && !isSame(lens, usedLens))
        return false;

    const auto usedLength = TagAs<double>(exif.GetValue("Exif.Photo.FocalLength"));
    return !usedLength || focalLength <= 0 ||
           std::abs(*usedLength - focalLength) <= kNearFocalLength * focalLength;
}

} // namespace Juv

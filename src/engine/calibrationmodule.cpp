#include "calibrationmodule.h"

#include "framework/logging.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>

namespace Juv {

// A text file of lines "key = value". The first line names the format; each calibration starts with
// a line "[calibration]":
//
//     Juv calibration module 1
//     [calibration]
//     body = ACME A1
//     lens = ACME 24mm F2.8
//     focal length = 24
//     radial = 0.021 -0.004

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
    const auto item = exif.GetValue(key);
    const std::string *const text = item ? std::get_if<std::string>(&*item) : nullptr;
    return text ? trimmed(*text) : std::string();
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
    std::ifstream file(m_path);
    std::string line;
    if (!std::getline(file, line) || trimmed(line) != kFirstLine)
        return false;

    int section = -1;
    const int wanted = m_index.value_or(0);
    while (section <= wanted && std::getline(file, line)) {
        line = trimmed(line);
        if (line == kSection)
            ++section;
        const size_t sign = line.find('=');
        if (section != wanted || sign == std::string::npos)
            continue;
        const std::string key = trimmed(line.substr(0, sign));
        const std::string value = trimmed(line.substr(sign + 1));
        if (key == "body")
            m_body = value;
        else if (key == "lens")
            m_lens = value;
        else if (key == "focal length" && numbers(value).size() == 1)
            m_focalLength = numbers(value).front();
        else if (key == "radial")
            m_radial = numbers(value);
    }
    const auto isSound = [](double value) { return std::abs(value) < 10; };
    return !m_radial.empty() && m_radial.size() <= kMostCoefficients &&
           std::all_of(m_radial.begin(), m_radial.end(), isSound);
}

bool CalibrationModule::ValidateImage(const Exif &exif, const Image &) const
{
    const std::string maker = textOf(exif, "Exif.Image.Make");
    const std::string model = textOf(exif, "Exif.Image.Model");
    if (!m_body.empty() && !isSame(m_body, model) && !isSame(m_body, maker + ' ' + model))
        return false;
    const std::string lens = textOf(exif, "Exif.Photo.LensModel");
    if (!m_lens.empty() && !lens.empty() && !isSame(m_lens, lens))
        return false;

    const auto item = exif.GetValue("Exif.Photo.FocalLength");
    const double *const focalLength = item ? std::get_if<double>(&*item) : nullptr;
    return !focalLength || m_focalLength <= 0 ||
           std::abs(*focalLength - m_focalLength) <= kNearFocalLength * m_focalLength;
}

} // namespace Juv

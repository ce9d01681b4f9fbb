#include "linearlight.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Juv {

namespace {

constexpr int kRoots = 4096; // the curve is nearly even over the root of the light

double lightOf(double stored)
{
    return stored <= 0.04045 ? stored / 12.92 : std::pow((stored + 0.055) / 1.055, 2.4);
}

double storedOf(double light)
{
    return light <= 0.0031308 ? light * 12.92 : 1.055 * std::pow(light, 1 / 2.4) - 0.055;
}

template <typename Function>
std::vector<float> table(int highest, Function function)
{
    std::vector<float> values(highest + 1);
    for (int i = 0; i <= highest; ++i)
        values[i] = static_cast<float>(function(double(i) / highest));
    return values;
}

} // namespace

const float *LightOf(SampleType type)
{
    if (type == SampleType::kUInt8) {
        static const std::vector<float> s_light8 = table(0xff, lightOf);
        return s_light8.data();
    }
    static const std::vector<float> s_light16 = table(0xffff, lightOf);
    return s_light16.data();
}

float StoredOf(float light)
{
    static const std::vector<float> s_stored =
        table(kRoots, [](double root) { return storedOf(root * root); });
    const float place = std::sqrt(std::clamp(light, 0.0f, 1.0f)) * kRoots;
    const int before = std::min(static_cast<int>(place), kRoots - 1);
    return s_stored[before] + (place - before) * (s_stored[before + 1] - s_stored[before]);
}

} // namespace Juv

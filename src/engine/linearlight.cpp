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

void StoreLight(std::span<float> values)
{
    static const std::vector<float> s_stored = [] {
        std::vector<float> stored =
            table(kRoots, [](double root) { return storedOf(root * root); });
        stored.push_back(stored.back()); // read, but with no weight, at the very end
        return stored;
    }();
    for (float &value : values)
        value = std::sqrt(std::min(std::max(value, 0.0f), 1.0f)) * kRoots;
    for (float &value : values) {
        const int before = static_cast<int>(value);
        const float *const stored = &s_stored[before];
        value = stored[0] + (value - before) * (stored[1] - stored[0]);
    }
}

} // namespace Juv

#include "rounding.h"

#include <algorithm>
#include <cmath>

namespace JUV_NAMESPACE {

double roundWithPrecision(double value, int decimals)
{
    if (decimals <= 0 || value == 0)
        return std::round(value);
    constexpr double kSameDigits = 1e-12;
    const double scale = std::pow(10.0, decimals);
    double whole = 0;
    const double fraction = std::modf(value * scale, &whole);
    if (std::abs(fraction) <= kSameDigits)
        return value;
    const double rounded = (whole + std::round(fraction)) / scale;
    const double smaller = std::min(std::abs(value), std::abs(rounded));
    return std::abs(value - rounded) <= smaller * kSameDigits ? value : rounded;
}

} // namespace JUV_NAMESPACE

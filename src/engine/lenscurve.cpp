#include "lenscurve.h"

#include <algorithm>
#include <cmath>

namespace Juv {

namespace {

constexpr double kRadialEnd = 1.5;    // half diagonals; the picture ends at 1
constexpr double kFisheyeEnd = 1.4;   // radians, short of the right angle
constexpr double kProjectionEnd = 20; // focal lengths
constexpr double kFlattest = 0.2;     // slope below which a measured polynomial can't be trusted

} // namespace

LensCurve::LensCurve(Kind kind, std::vector<double> values)
    : m_kind(kind), m_values(std::move(values))
{
    const bool needsValues = kind == Kind::Barrel || kind == Kind::Pincushion ||
                             kind == Kind::Fisheye || kind == Kind::Polynomial;
    const auto isZero = [](double value) { return value == 0.0; };
    if (needsValues && std::all_of(m_values.begin(), m_values.end(), isZero))
        m_kind = Kind::Identity;
    if (!isIdentity())
        findEnd();
}

void LensCurve::findEnd()
{
    switch (m_kind) {
    case Kind::Fisheye:
        m_endX = std::min(kRadialEnd, kFisheyeEnd / m_values[0]);
        break;
    case Kind::Cylinder:
    case Kind::Sphere:
        m_endX = kProjectionEnd;
        break;
    case Kind::Polynomial:
        m_endY = 0.0;
        while (m_endY < kRadialEnd && polynomialSlope(m_endY + 0.01) > kFlattest)
            m_endY += 0.01;
        m_endX = backWithin(m_endY);
        m_endSlope = 1 / polynomialSlope(m_endY);
        return;
    default:
        m_endX = kRadialEnd;
    }
    constexpr double kStep = 1e-6;
    m_endY = forwardWithin(m_endX);
    m_endSlope = (m_endY - forwardWithin(m_endX - kStep)) / kStep;
}

double LensCurve::forward(double x) const
{
    if (isIdentity())
        return x;
    const double distance = std::abs(x);
    const double result =
        distance <= m_endX ? forwardWithin(distance) : m_endY + m_endSlope * (distance - m_endX);
    return std::copysign(result, x);
}

double LensCurve::back(double y) const
{
    if (isIdentity())
        return y;
    const double distance = std::abs(y);
    const double result =
        distance <= m_endY ? backWithin(distance) : m_endX + (distance - m_endY) / m_endSlope;
    return std::copysign(result, y);
}

double LensCurve::forwardWithin(double x) const
{
    switch (m_kind) {
    case Kind::Identity:
        return x;
    case Kind::Barrel:
        return x / (1 - m_values[0] * x * x);
    case Kind::Pincushion:
        return x / (1 + m_values[0] * x * x);
    case Kind::Fisheye:
        return std::tan(m_values[0] * x) / m_values[0];
    case Kind::Cylinder:
        return std::asinh(x);
    case Kind::Sphere:
        return 2 * std::tan(std::atan(x) / 2);
    case Kind::Polynomial:
        break;
    }
    double y = x;
    for (int step = 0; step < 20; ++step) {
        const double miss = backWithin(y) - x;
        y = std::clamp(y - miss / std::max(polynomialSlope(y), kFlattest), 0.0, m_endY);
        if (std::abs(miss) < 1e-12)
            break;
    }
    return y;
}

double LensCurve::backWithin(double y) const
{
    switch (m_kind) {
    case Kind::Identity:
        return y;
    case Kind::Barrel:
        return 2 * y / (1 + std::sqrt(1 + 4 * m_values[0] * y * y));
    case Kind::Pincushion:
        return 2 * y / (1 + std::sqrt(std::max(0.0, 1 - 4 * m_values[0] * y * y)));
    case Kind::Fisheye:
        return std::atan(m_values[0] * y) / m_values[0];
    case Kind::Cylinder:
        return std::sinh(y);
    case Kind::Sphere:
        return std::tan(2 * std::atan(y / 2));
    case Kind::Polynomial:
        break;
    }
    double sum = 1.0;
    double power = 1.0;
    for (const double value : m_values)
        sum += value * (power *= y);
    return y * sum;
}

double LensCurve::polynomialSlope(double y) const
{
    double sum = 1.0;
    double power = 1.0;
    double exponent = 1.0;
    for (const double value : m_values)
        sum += value * ++exponent * (power *= y);
    return sum;
}

} // namespace Juv

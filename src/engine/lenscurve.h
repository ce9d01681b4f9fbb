#pragma once

#include <vector>

namespace Juv {

/// A rising odd function with an exact inverse: how a correction of the lens moves places along a
/// line through the middle of the picture.
///
/// Beyond the range in which its formula makes sense it goes on straight.
class LensCurve
{
public:
    enum class Kind {
        Identity,
        Barrel,     ///< strength
        Pincushion, ///< strength
        Fisheye,    ///< half the angle of view, in radians
        Polynomial, ///< k1, k2 ... of back(u) = u (1 + k1 u + k2 u^2 ...)
        Cylinder,   ///< a flat projection rolled onto a cylinder of radius 1
        Sphere,     ///< the same about the middle, which keeps round things round
    };

    LensCurve() = default;
    LensCurve(Kind kind, std::vector<double> values = {});

    double forward(double x) const;
    double back(double y) const;

    Kind kind() const { return m_kind; }
    const std::vector<double> &values() const { return m_values; }
    bool isIdentity() const { return m_kind == Kind::Identity; }

private:
    double forwardWithin(double x) const;
    double backWithin(double y) const;
    double polynomialSlope(double y) const;
    void findEnd();

    Kind m_kind = Kind::Identity;
    std::vector<double> m_values;
    double m_endX = 0.0; // where the formula ends, and how it goes on
    double m_endY = 0.0;
    double m_endSlope = 1.0;
};

} // namespace Juv

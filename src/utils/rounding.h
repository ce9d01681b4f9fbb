#pragma once

namespace JUV_NAMESPACE {

/// Rounds half away from zero.
double roundWithPrecision(double value, int decimals);

} // namespace JUV_NAMESPACE

#pragma once

#include "pixeldata.h"

#include <memory>
#include <vector>

namespace Juv {

/// Turns the inks of a printing press (cyan, magenta, yellow, black; 0 is no ink) into sRGB.
class PrintingColors
{
public:
    /// Without a profile of a press, the inks count as perfect. Other samples may follow those of
    /// each pixel.
    PrintingColors(const std::vector<char> &iccProfile, SampleType type, int otherSamples = 0);

    template <typename T>
    void ToRgb(const T *inks, T *rgb, int pixels) const;

private:
    int m_samples;
    std::shared_ptr<void> m_transform;
};

} // namespace Juv

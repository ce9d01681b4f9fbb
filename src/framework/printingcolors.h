#pragma once

#include "pixeldata.h"

#include <memory>
#include <vector>

namespace Juv {

/// Turns the inks of a printing press (cyan, magenta, yellow, black; 0 is no ink) into sRGB.
class PrintingColors
{
public:
    /// Without a profile of a press, the inks count as perfect.
    PrintingColors(const std::vector<char> &iccProfile, SampleType type);

    template <typename T>
    void ToRgb(const T *inks, T *rgb, int pixels) const;

private:
    std::shared_ptr<void> m_transform;
};

} // namespace Juv

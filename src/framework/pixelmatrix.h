#pragma once

#include "pixeldata.h"

#include <opencv2/core.hpp>

namespace Juv {

/// The same pixels for OpenCV, which only has matrices that may be written. Not a copy.
inline cv::Mat MatrixOf(const PixelData &pixels)
{
    const int depth = pixels.Type() == SampleType::kUInt8 ? CV_8U : CV_16U;
    return {pixels.Height(), pixels.Width(), CV_MAKETYPE(depth, pixels.Channels()),
            const_cast<void *>(pixels.Buffer()), static_cast<size_t>(pixels.BytesPerLine())};
}

} // namespace Juv

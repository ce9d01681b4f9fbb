#pragma once

#include "pixeldata.h"

#include <opencv2/core.hpp>

namespace Juv {

/// The same pixels for OpenCV, without a copy. Its matrices don't protect constant pixels.
inline cv::Mat MatrixOf(const PixelData &pixels)
{
    const int depth = pixels.Type() == SampleType::kUInt8 ? CV_8U : CV_16U;
    return {pixels.Height(), pixels.Width(), CV_MAKETYPE(depth, pixels.Channels()),
            const_cast<void *>(pixels.Buffer()), static_cast<size_t>(pixels.BytesPerLine())};
}

} // namespace Juv

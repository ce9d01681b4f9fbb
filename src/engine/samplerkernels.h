#pragma once

#include "sampler.h"

namespace Juv {

using StoreRun = void (*)(const ColorRun &colors, void *pixels);

/// The loops over pixels, as compiled for one kind of processor.
struct SamplerKernels
{
    SampleRun (*sampleRunFor)(SampleType type, SampleLayout layout, int taps);
    StoreRun (*storeRunFor)(SampleType type, SampleLayout layout);
    void (*blur)(const BlurRun &run, BlurredRun &sums);
};
extern const SamplerKernels kPlainKernels;
extern const SamplerKernels kAvx2Kernels;

} // namespace Juv

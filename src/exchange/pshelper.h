#pragma once

#include "bridge/juvimagewrapper.h"
#include "photoshopdatastructure.h"

/// Converts between the record of a host application and the picture that the program edits.
namespace PSHelper {

/// Null on failure, which is logged. Until an answer is written, nothing counts as saved.
CJuvImageWrapperPtr load(JUV_NAMESPACE::PhotoshopDataStructure &record);
/// Without pixels, or with some that the host can't take, the answer is a failure.
bool save(const Juv::PixelData *pixels, JUV_NAMESPACE::PhotoshopDataStructure &record);

} // namespace PSHelper

#pragma once

#include "decodedpicture.h"

#include <string>

namespace Juv {

class ImageJob;

/// Develops the data of a camera's sensor with the white balance of the shot. Throws `ImageError`.
DecodedPicture DecodeRaw(const std::string &path, const DecodingRequest &request, ImageJob &job);

} // namespace Juv

#pragma once

#include "fileformat.h"
#include "geometry.h"

#include <string>

namespace Juv {

/// Whether a file of the format may have this many pixels across and down.
bool CanHold(FileFormat format, Size size);

/// Whether a TIFF file holds other pages or layers beside the picture that is loaded. Saving over
/// it loses them.
bool HasOtherTiffPictures(const std::string &path);

// Both are lost by saving: a saved picture is RGB and opaque.

/// Whether a file has the colours of a printing press (CMYK).
bool HasPrintingColors(const std::string &path);
/// Whether some of the picture is transparent.
bool HasTransparency(const std::string &path);

} // namespace Juv

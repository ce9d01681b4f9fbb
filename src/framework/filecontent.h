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

// A saved picture has the colours of a screen, and is opaque.

/// Whether a file has the colours of a printing press (CMYK).
bool HasPrintingColors(const std::string &path);
/// Whether one can see through some of the picture.
bool HasTransparency(const std::string &path);

} // namespace Juv

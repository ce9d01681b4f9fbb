#pragma once

#include "fileformat.h"
#include "geometry.h"

#include <string>

namespace Juv {

/// Whether a file of the format may have this many pixels across and down.
bool CanHold(FileFormat format, Size size);

/// Whether a file holds other pages, layers or a film beside the picture that is loaded. Saving
/// over it loses them.
bool HoldsMoreThanPicture(const std::string &path);

} // namespace Juv

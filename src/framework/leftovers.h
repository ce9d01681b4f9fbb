#pragma once

#include <string>

// Files and folders that only last as long as a save. They stay when its program is killed.

namespace Juv {

/// Belongs into the name of such a file or folder, and identifies this program.
std::string WriterMark();
/// Whether nobody needs it any more: its program has ended, as the mark shows, or nobody has
/// written to it for a day.
bool IsAbandoned(const std::string &path);

} // namespace Juv

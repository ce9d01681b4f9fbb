#pragma once

#include <string>

// Files and folders that exist only during a save, but are left over when the program is killed.

namespace Juv {

/// Part of the name of such a file or folder. Identifies this program.
std::string WriterMark();
/// Whether nobody needs it any more: its program has ended, as the mark shows, or nobody has
/// written to it for a day.
bool IsAbandoned(const std::string &path);

} // namespace Juv

#pragma once

#include <cstdint>

namespace Juv {

/// What one picture may take at most: half of this computer's memory, in bytes.
int64_t UsableMemory();

/// How many bytes the program can still take without making others slow: what the system has left,
/// or less when the program has a limit.
int64_t FreeMemory();

/// Whether so many bytes fit at all, even if only into swap. The system promises more than it has,
/// and would kill the program later, with all unsaved changes.
bool HasMemoryFor(int64_t bytes);

} // namespace Juv

#pragma once

#include "framework/progress.h"

#include <functional>

namespace Juv {

/// Does pieces 0 to count - 1 of a job on all cores; false when it was cancelled.
///
/// Reports the given share of the whole progress. What a piece throws is rethrown here.
bool RunInParallel(int count, const std::function<void(int)> &piece, Progress *progress = nullptr,
                   double share = 0.0);

/// Starts the threads for that. Call it early, on a thread that lives as long as the program:
/// later, starting one may fail for lack of memory, and that would end the program.
void StartWorkers();

} // namespace Juv

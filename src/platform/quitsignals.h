#pragma once

#include <functional>

/// Calls the function from the event loop whenever a signal asks the program to end, as a shutdown
/// does. Call it once the application object exists.
void onTerminationSignals(const std::function<void()> &end);

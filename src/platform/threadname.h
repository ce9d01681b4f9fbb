#pragma once

/// Names the current thread for debuggers and system monitors, which show 15 characters.
void setCurrentThreadNameDebug(const char *name);

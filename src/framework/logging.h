#pragma once

#include <cstdarg>

namespace Juv {

enum class LogLevel {
    kDebug = 1,
    kInfo = 2,
    kWarning = 3,
    kError = 4,
};

/// May be called on any thread, several at once. The first text is not used.
using LogCallback = void (*)(const char *unused, LogLevel level, const char *format,
                             std::va_list arguments);

void SetDefaultLoggerMinimumLevel(LogLevel level);
void SetLoggingToUseCallback(LogCallback callback);
/// Back to standard error.
void ResetToDefaultLogger();

/// For framework and engine themselves.
void Log(LogLevel level, const char *format, ...) __attribute__((format(printf, 2, 3)));

} // namespace Juv

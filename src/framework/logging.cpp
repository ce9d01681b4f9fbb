#include "logging.h"

#include <atomic>
#include <cstdio>
#include <string>

namespace Juv {

namespace {

void writeToStandardError(const char *, LogLevel, const char *format, std::va_list arguments)
{
    const std::string line = std::string(format) + '\n';
    std::vfprintf(stderr, line.c_str(), arguments);
}

std::atomic<LogCallback> s_callback = writeToStandardError;
std::atomic<LogLevel> s_minimumLevel = LogLevel::kWarning;

} // namespace

void SetDefaultLoggerMinimumLevel(LogLevel level)
{
    s_minimumLevel = level;
}

void SetLoggingToUseCallback(LogCallback callback)
{
    s_callback = callback ? callback : writeToStandardError;
}

void ResetToDefaultLogger()
{
    s_callback = writeToStandardError;
}

void Log(LogLevel level, const char *format, ...)
{
    if (level < s_minimumLevel.load())
        return;
    std::va_list arguments;
    va_start(arguments, format);
    s_callback.load()("", level, format, arguments);
    va_end(arguments);
}

} // namespace Juv

#pragma once

#include <QString>

#include <string>

namespace JUV_NAMESPACE {

/// Where the lines of the log go. The letters are D, I, W, E and F, from debug to fatal.
class ILoggerInterface
{
public:
    virtual ~ILoggerInterface() = default;
    virtual void write(char level, const char *text) const = 0;
};

/// The logger of this process, null before `initLogger`.
const ILoggerInterface *loggerInstance();
/// Keeps a line until the logger starts, which then writes it.
void collectLogInfo(char level, std::string text);

/// Writes "function: text", or keeps it while there is no logger. Every line goes this way.
void writeLog(char level, const char *function, const QString &text);

/// Logs a failed check, and returns false. Called by `CHECK` only.
bool logFailedCheck(const char *function, const char *condition, const char *file, int line,
                    const QString &message = {});

} // namespace JUV_NAMESPACE

/// True when the condition holds; else logs it with the function's name and returns false:
///     if (!CHECK("CZoomController::attach", view))
///         return;
/// A message may follow the condition.
#define CHECK(function, condition, ...) \
    ((condition) ? true \
                 : ::JUV_NAMESPACE::logFailedCheck(function, #condition, __FILE_NAME__, \
                                                   __LINE__ __VA_OPT__(, ) __VA_ARGS__))

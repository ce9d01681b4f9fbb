#include "log.h"

#include "loggerstate.h"

#include <atomic>
#include <mutex>
#include <utility>

namespace JUV_NAMESPACE {

namespace {

std::atomic<const ILoggerInterface *> s_logger = nullptr;

// Leaked on purpose: lines may come before main and after the last static destructor.
struct Collected
{
    std::mutex mutex;
    CollectedLines lines;
};

Collected &collected()
{
    static auto *const s_collected = new Collected;
    return *s_collected;
}

} // namespace

const ILoggerInterface *loggerInstance()
{
    return s_logger;
}

void setLoggerInstance(const ILoggerInterface *logger)
{
    s_logger = logger;
}

void collectLogInfo(char level, std::string text)
{
    Collected &kept = collected();
    const std::lock_guard lock(kept.mutex);
    kept.lines.emplace_back(level, std::move(text));
}

CollectedLines takeCollectedLines()
{
    Collected &kept = collected();
    const std::lock_guard lock(kept.mutex);
    return std::exchange(kept.lines, {});
}

void writeLog(char level, const char *function, const QString &text)
{
    const std::string line = std::string(function) + ": " + text.toStdString();
    if (const ILoggerInterface *logger = loggerInstance())
        logger->write(level, line.c_str());
    else
        collectLogInfo(level, line);
}

bool logFailedCheck(const char *function, const char *condition, const char *file, int line,
                    const QString &message)
{
    QString text =
        QString("ASSERT '%1' failed in %2:%3").arg(condition, file, QString::number(line));
    if (!message.isEmpty())
        text += ": " + message;
    writeLog('E', function, text);
    return false;
}

} // namespace JUV_NAMESPACE

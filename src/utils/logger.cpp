#include "logger.h"

#include "applicationstate.h"
#include "loggerstate.h"
#include "productname.h"
#include "storagelocation.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QFileInfo>
#include <QThread>

#include <log4cplus/fileappender.h>
#include <log4cplus/layout.h>
#include <log4cplus/logger.h>

#include <cctype>
#include <cstdio>

namespace JUV_NAMESPACE {

namespace {

constexpr long kLargestFile = 1024 * 1024;
constexpr int kBackups = 10;

log4cplus::LogLevel levelOf(char letter, log4cplus::LogLevel otherwise)
{
    switch (std::toupper(static_cast<unsigned char>(letter))) {
    case 'D':
        return log4cplus::DEBUG_LOG_LEVEL;
    case 'I':
        return log4cplus::INFO_LOG_LEVEL;
    case 'W':
        return log4cplus::WARN_LOG_LEVEL;
    case 'E':
        return log4cplus::ERROR_LOG_LEVEL;
    case 'F':
        return log4cplus::FATAL_LOG_LEVEL;
    default:
        return otherwise;
    }
}

class JuvRollingFileAppender : public log4cplus::RollingFileAppender
{
public:
    JuvRollingFileAppender(const std::string &path, bool startAnew)
        : RollingFileAppender(path, kLargestFile, kBackups)
    {
        if (startAnew)
            rollover();
    }
    ~JuvRollingFileAppender() override { destructorImpl(); }
};

class CLoggerWrapper : public ILoggerInterface
{
public:
    CLoggerWrapper(const QString &path, char threshold)
        : m_logger(log4cplus::Logger::getInstance(QFileInfo(path).fileName().toStdString()))
    {
        const bool hasLines = QFileInfo(path).size() > 0;
        const log4cplus::SharedAppenderPtr appender(
            new JuvRollingFileAppender(path.toStdString(), hasLines));
        appender->setName("JuvAppender");
        appender->setLayout(std::make_unique<log4cplus::TTCCLayout>());
        m_logger.addAppender(appender);
        m_logger.setLogLevel(levelOf(threshold, log4cplus::ALL_LOG_LEVEL));
    }

    void write(char level, const char *text) const override
    {
        const log4cplus::LogLevel logLevel = levelOf(level, log4cplus::INFO_LOG_LEVEL);
        if (m_logger.isEnabledFor(logLevel))
            m_logger.forcedLog(logLevel, text);
    }

private:
    log4cplus::Logger m_logger;
};

class CConsoleLoggerWrapper : public ILoggerInterface
{
public:
    void write(char /*level*/, const char *text) const override
    {
        const auto thread = reinterpret_cast<quintptr>(QThread::currentThreadId());
        const QString origin = QString("\n[Process: %1 Thread: %2(%3) Time: %4] ")
                                   .arg(QCoreApplication::applicationPid())
                                   .arg(QString("%1").arg(thread, 16, 16, QChar('0')).toUpper(),
                                        QThread::currentThread()->objectName())
                                   .arg(QDateTime::currentMSecsSinceEpoch());
        std::fputs((origin.toStdString() + text).c_str(), stdout);
    }
};

QtMessageHandler s_previousHandler = nullptr;

char letterOf(QtMsgType type)
{
    switch (type) {
    case QtDebugMsg:
        return 'D';
    case QtInfoMsg:
        return 'I';
    case QtWarningMsg:
        return 'W';
    case QtCriticalMsg:
        return 'E';
    case QtFatalMsg:
        return 'F';
    }
    return 'I';
}

void logQtMessage(QtMsgType type, const QMessageLogContext &context, const QString &message)
{
    const QString text = QString("%1 (%2:%3, %4)")
                             .arg(message, QString(context.file), QString::number(context.line),
                                  QString(context.function));
    loggerInstance()->write(letterOf(type), text.toUtf8());
}

void startFileLogger(const QString &path)
{
    if (loggerInstance()) {
        writeLog('D', "JUV_NAMESPACE::initLogger", "Logger is initialized several times");
        return;
    }
    CHECK("JUV_NAMESPACE::initLogger", QFileInfo(QFileInfo(path).path()).isWritable());
    // Nothing here is ever shut down: destructors that run after main still log.
    log4cplus::initialize();
    setLoggerInstance(new CLoggerWrapper(path, getLogLevel().toLatin1().append('\0').front()));
    s_previousHandler = qInstallMessageHandler(logQtMessage);
    qAddPostRoutine([] { qInstallMessageHandler(s_previousHandler); });
}

void writeBanner()
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    const QString lines[] = {
        "Current time (UTC): " + now.toString(Qt::ISODate),
        "Current timestamp: " + QString::number(now.toMSecsSinceEpoch()),
        "Juv Orthane 5 Version: " + productVersion(),
        "UserID: " + getUserID(),
        "JuvFramework version: " + productVersion(),
        "Starting OT application for branch '" JUV_BRANCH "', hash '" JUV_COMMIT "'",
        "Configuration: " JUV_CONFIGURATION,
        "Build type: Product",
    };
    for (const QString &line : lines)
        writeLog('I', "JUV_NAMESPACE::initLogger", line);
}

} // namespace

void initLogger(const QString &name, LoggerType type)
{
    if (type == LoggerType::File) {
        const QString path = CStorageLocation::loggerFilesPath() + name + ".txt";
        std::printf("Initializing logger in %s\n", qPrintable(path));
        std::fflush(stdout);
        startFileLogger(path);
    } else {
        std::puts("Initializing logger to console output");
        std::fflush(stdout);
        CHECK("JUV_NAMESPACE::initLogger", !loggerInstance(),
              "Logger is initialized several times");
        setLoggerInstance(new CConsoleLoggerWrapper);
    }
    writeBanner();
    CStorageLocation::logInformation();
    for (const auto &[level, text] : takeCollectedLines())
        loggerInstance()->write(level, text.c_str());
}

} // namespace JUV_NAMESPACE

#include "imagesaverprocess.h"

#include "saverlink/handover.h"
#include "saverlink/linkids.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <sys/socket.h>

using namespace JUV_NAMESPACE;
using Juv_IPC_Protocol::CDataExchange;

CImageSaverProcess::CImageSaverProcess()
    : m_link(IPC::kMainProgramId, IPC::kSaverId), m_process(std::make_unique<QProcess>())
{
    int ends[] = {-1, -1};
    socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends);
    m_commands.emplace(ends[0]);
    m_saverEnd.emplace(ends[1]);

    connect(&m_link, &CDataExchange::newCommandRecieved, this,
            &CImageSaverProcess::newCommandRecieved);
    connect(&m_link, &CDataExchange::connectedToPeer, &m_startTimer, &QTimer::stop);
    connect(&m_link, &CDataExchange::sendingErrorOccurred, this, &CImageSaverProcess::onLinkBroken);
    connect(&m_link, &CDataExchange::fatalError, this, &CImageSaverProcess::onLinkBroken);
    connect(&m_startTimer, &QTimer::timeout, this, [this] { onUnreachable("it doesn't answer"); });
    connect(&m_endTimer, &QTimer::timeout, m_process.get(), &QProcess::kill);

    QProcess *const process = m_process.get();
    connect(process, &QProcess::readyReadStandardOutput, this, &CImageSaverProcess::readPort);
    connect(process, &QProcess::finished, this, &CImageSaverProcess::onFinished);
    const auto onError = [this](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart)
            onUnreachable(m_process->errorString());
    };
    connect(process, &QProcess::errorOccurred, this, onError, Qt::QueuedConnection);
}

CImageSaverProcess::~CImageSaverProcess()
{
    constexpr int kUntilItStops = 3000;
    QProcess *const process = m_process.get();
    leave();
    if (process && process->state() != QProcess::NotRunning)
        process->waitForFinished(kUntilItStops);
}

void CImageSaverProcess::start()
{
    constexpr const char *kFunction = "CImageSaverProcess::start";
    QString error;
    if (!m_link.startListening(0, &error)) {
        QMetaObject::invokeMethod(
            this, [=, this] { onUnreachable("it can't answer: " + error); }, Qt::QueuedConnection);
        return;
    }
    const QString program = CStorageLocation::helperProgramPath("ortv5_saver");
    writeLog('D', kFunction, "Launch " + program);
    m_process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
    fcntl(*m_saverEnd, F_SETFD, 0); // which the saver inherits
    m_process->start(program, {"--" + CSettings::preferencesFilePathCommandLineOption(),
                               CStorageLocation::getCurrentPreferencesFilePath(),
                               QString::number(*m_saverEnd), QString::number(m_link.port())});
    m_saverEnd.reset();
    m_link.setPeerProcess(m_process->processId());
    m_startTimer.start();
}

void CImageSaverProcess::readPort()
{
    while (m_process->canReadLine()) { // the log may write there, too
        const QString line = QString::fromUtf8(m_process->readLine()).trimmed();
        const QString name = IPC::kSaverId + ' ';
        if (!line.startsWith(name))
            continue;
        m_link.connectToPeer(line.mid(name.size()).toUShort());
        return; // if that has failed already, `m_process` is null
    }
}

bool CImageSaverProcess::sendCommand(const ApplicationCommand::CApplicationCommand &command)
{
    const bool isTaken = handOver(command, *m_commands);
    if (isTaken)
        m_link.sendCommand(command);
    else
        end();
    return isTaken;
}

void CImageSaverProcess::leave()
{
    m_link.disconnect(this);
    m_startTimer.stop();
    m_endTimer.stop();
    if (!m_process)
        return;
    m_process->disconnect(this);
    if (m_process->state() == QProcess::NotRunning)
        return;
    sendCommand(ApplicationCommand::CQuitCommand());
    if (!m_link.isConnected())
        m_process->terminate();
    // Its destructor would kill the saver, perhaps while that writes a file.
    QProcess *const process = m_process.release();
    connect(process, &QProcess::finished, process, &QObject::deleteLater);
}

void CImageSaverProcess::onLinkBroken()
{
    if (m_link.isConnected())
        end();
    else
        onUnreachable("there is no connection");
}

// Mostly the saver is just ending by itself. Otherwise it would go on without reporting anything.
void CImageSaverProcess::end()
{
    if (m_endTimer.isActive())
        return;
    m_process->terminate();
    m_endTimer.start();
}

void CImageSaverProcess::onUnreachable(const QString &reason)
{
    writeLog('E', "CImageSaverProcess::onUnreachable", "unable to start image saver: " + reason);
    leave();
    emit closed(End::Unreachable);
}

void CImageSaverProcess::onFinished()
{
    const bool hasCrashed = m_process->exitStatus() == QProcess::CrashExit;
    writeLog('I', "CImageSaverProcess::onFinished",
             QString("Daemon has closed with status: %1").arg(hasCrashed));
    m_link.readRest();
    const bool wasConnected = m_link.isConnected();
    leave();
    emit closed(!wasConnected ? End::Unreachable : hasCrashed ? End::Crashed : End::Finished);
}

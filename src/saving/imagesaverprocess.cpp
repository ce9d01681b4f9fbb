#include "imagesaverprocess.h"

#include "platform/orphans.h"
#include "saverlink/linkids.h"
#include "saverlink/publishedport.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QFileInfo>
#include <QStandardPaths>
#include <QTimer>

using namespace JUV_NAMESPACE;
using namespace std::chrono_literals;

namespace {

// Programs that start their savers at the same time must not mix up the ports.
QString startLockPath()
{
    return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/ortv5_saver.lock";
}

QString saverPath()
{
    return CStorageLocation::helperProgramPath("ortv5_saver");
}

} // namespace

CImageSaverProcess::CImageSaverProcess()
    : m_startLock(startLockPath()),
      m_link(IPC::kMainProgramId, IPC::kSaverId),
      m_process(std::make_unique<QProcess>())
{
    using Juv_IPC_Protocol::CDataExchange;
    connect(&m_link, &CDataExchange::newCommandRecieved, this,
            &CImageSaverProcess::newCommandRecieved);
    connect(&m_link, &CDataExchange::connectedToPeer, this, [this] { m_startLock.unlock(); });
    connect(&m_link, &CDataExchange::sendingErrorOccurred, this, &CImageSaverProcess::onLinkBroken);
    connect(&m_link, &CDataExchange::fatalError, this, &CImageSaverProcess::onLinkBroken);
    connect(m_process.get(), &QProcess::finished, this, &CImageSaverProcess::onEnded);
    connect(m_process.get(), &QProcess::errorOccurred, this, [this](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart)
            onEnded();
    });
}

CImageSaverProcess::~CImageSaverProcess()
{
    m_process->disconnect(this);
    m_link.disconnect(this);
    if (m_process->state() == QProcess::NotRunning)
        return;
    if (m_link.isConnected())
        sendCommand(ApplicationCommand::CQuitCommand());
    else
        m_process->terminate();
    constexpr int kUntilItStops = 3000;
    if (!m_process->waitForFinished(kUntilItStops))
        (void)m_process.release(); // else it would be killed, perhaps while it writes a file
}

bool CImageSaverProcess::start()
{
    constexpr const char *kFunction = "CImageSaverProcess::start";
    constexpr int kLockPatience = 3000;
    const QString program = saverPath();
    QString error;
    if (!QFileInfo(program).isExecutable())
        error = "there is no program " + program;
    else if (!m_startLock.tryLock(kLockPatience))
        error = "another program starts its saver";
    else
        m_link.startListening(&error);
    if (!error.isEmpty()) {
        writeLog('E', kFunction, "unable to start image saver: " + error);
        return false;
    }

    endOrphanedProcesses(program);
    IPC::PublishedPort::remove(IPC::kSaverId); // until this saver publishes its own
    writeLog('D', kFunction, "Launch " + program);
    m_process->setStandardOutputFile(QProcess::nullDevice());
    m_process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
    m_process->start(program, {"--" + CSettings::preferencesFilePathCommandLineOption(),
                               CStorageLocation::getCurrentPreferencesFilePath()});
    m_link.connectToPeer(10s);
    return true;
}

void CImageSaverProcess::sendCommand(const ApplicationCommand::CApplicationCommand &command)
{
    m_link.sendCommand(command);
}

// The saver ends by itself when it loses the link, and needs a moment for that.
void CImageSaverProcess::onLinkBroken()
{
    if (std::exchange(m_closing, true))
        return;
    QTimer::singleShot(5s, m_process.get(), &QProcess::kill);
}

void CImageSaverProcess::waitForEnd()
{
    constexpr int kPatience = 5000;
    if (m_process->waitForFinished(kPatience))
        return;
    m_process->kill();
    m_process->waitForFinished(kPatience);
}

void CImageSaverProcess::onEnded()
{
    writeLog('I', "CImageSaverProcess::onEnded",
             QString("Daemon has closed with status: %1").arg(m_process->exitStatus()));
    m_process->disconnect(this);
    m_link.readRest();
    emit closed();
}

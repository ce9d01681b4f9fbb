#include "imagesaverprocess.h"

#include "platform/orphans.h"
#include "saverlink/linkids.h"
#include "saverlink/publishedport.h"
#include "utils/background.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QFileInfo>
#include <QLockFile>
#include <QStandardPaths>
#include <QTimer>

using namespace JUV_NAMESPACE;
using namespace std::chrono_literals;

namespace {

QString saverPath()
{
    return CStorageLocation::helperProgramPath("ortv5_saver");
}

using StartLock = std::shared_ptr<QLockFile>;

/// Makes room for a new saver. Programs that start theirs at the same time must not mix up the
/// ports: the answer keeps the others out, and is null when one of them does so for too long.
StartLock prepareStart(const QString &program)
{
    constexpr int kPatience = 3000;
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
    auto lock = std::make_shared<QLockFile>(folder + "/ortv5_saver.lock");
    if (!lock->tryLock(kPatience))
        return nullptr;
    endOrphanedProcesses(program);
    IPC::PublishedPort::remove(IPC::kSaverId); // until this saver publishes its own
    return lock;
}

} // namespace

CImageSaverProcess::CImageSaverProcess()
    : m_link(IPC::kMainProgramId, IPC::kSaverId), m_process(std::make_unique<QProcess>())
{
    using Juv_IPC_Protocol::CDataExchange;
    connect(&m_link, &CDataExchange::newCommandRecieved, this,
            &CImageSaverProcess::newCommandRecieved);
    connect(&m_link, &CDataExchange::connectedToPeer, this, [this] { m_startLock.reset(); });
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
    const QString program = saverPath();
    if (!QFileInfo(program).isExecutable()) {
        writeLog('E', "CImageSaverProcess::start", "there is no program " + program);
        return false;
    }
    const auto launchWith = [this, program](const StartLock &lock) {
        m_startLock = lock;
        launch(program);
    };
    runInBackground(
        this, [program] { return prepareStart(program); }, launchWith); // it waits for the disk
    return true;
}

void CImageSaverProcess::launch(const QString &program)
{
    constexpr const char *kFunction = "CImageSaverProcess::launch";
    QString error = "another program starts its saver";
    if (!m_startLock || !m_link.startListening(&error)) {
        writeLog('E', kFunction, "unable to start image saver: " + error);
        emit closed();
        return;
    }
    writeLog('D', kFunction, "Launch " + program);
    m_process->setStandardOutputFile(QProcess::nullDevice());
    m_process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
    m_process->start(program, {"--" + CSettings::preferencesFilePathCommandLineOption(),
                               CStorageLocation::getCurrentPreferencesFilePath()});
    m_link.connectToPeer(10s);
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

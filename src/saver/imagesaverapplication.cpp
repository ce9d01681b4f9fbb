#include "imagesaverapplication.h"

#include "platform/loopback.h"
#include "saverlink/handover.h"
#include "saverlink/linkids.h"
#include "utils/log.h"
#include "utils/settings.h"

#include <QCoreApplication>
#include <QTextStream>

#include <cstdlib>

#include <sys/socket.h>
#include <unistd.h>

using namespace ApplicationCommand;
using namespace BackgroundProcessing;
using namespace JUV_NAMESPACE;
using Juv_IPC_Protocol::CDataExchange;

CImageSaverApplication::CImageSaverApplication()
    : m_link(IPC::kSaverId, IPC::kMainProgramId),
      m_idleTimer(CSettings().value("imageSaverIdleTime", 60000).toInt())
{
    connect(&m_idleTimer, &QTimer::timeout, this, &CImageSaverApplication::onIdle);
    for (const auto lost :
         {&CDataExchange::sendingErrorOccurred, &CDataExchange::readingErrorOccurred})
        connect(&m_link, lost, this, &CImageSaverApplication::onLinkLost);
    connect(&m_link, &CDataExchange::fatalError, this, &CImageSaverApplication::onLinkLost);
    connect(&m_link, &CDataExchange::newCommandRecieved, this,
            &CImageSaverApplication::readCommands);

    connect(&m_lossTimer, &QTimer::timeout, this, &CImageSaverApplication::onLinkLost);
    connect(&m_queue, &SaveQueue::reported, this, &CImageSaverApplication::onReported);
}

bool CImageSaverApplication::start(int commands, quint16 port)
{
    constexpr const char *kFunction = "CImageSaverApplication::start";
    m_commands = commands;
    const pid_t parent = getppid(); // another one once the main program has ended
    if (hasLoopbackSocket(parent, port))
        m_mainProgram = parent;
    QString error;
    if (!CHECK(kFunction, port != 0, "Not started by the main program") ||
        !CHECK(kFunction, m_link.startListening(parent, &error), error))
        return false;
    m_link.connectToPeer(port);
    QTextStream(stdout) << IPC::kSaverId << ' ' << m_link.port() << Qt::endl;
    m_idleTimer.start();
    return true;
}

void CImageSaverApplication::onIdle()
{
    shutdown(m_commands, SHUT_RD); // so that the next command goes to another saver
    QCoreApplication::quit();
}

// As long as the main program runs, it will end this process, and do the work itself.
void CImageSaverApplication::onLinkLost()
{
    if (getppid() == m_mainProgram)
        return m_lossTimer.start();
    if (std::exchange(m_isAlone, true))
        return;
    m_link.disconnect(this);
    readCommands();
    if (m_queue.isIdle())
        QCoreApplication::quit();
}

// The link only reports that there is a command. The socket delivers it with its picture, even
// after the main program has ended.
void CImageSaverApplication::readCommands()
{
    while (const auto command = takeOver(m_commands))
        carryOut(*command);
}

void CImageSaverApplication::carryOut(const CApplicationCommand &command)
{
    constexpr const char *kFunction = "CImageSaverApplication::carryOut";
    if (const auto *process = std::get_if<CFileProcessCommand>(&command)) {
        m_idleTimer.stop();
        m_queue.addTask(*process);
    } else if (std::holds_alternative<CCancelPendingTasksCommand>(command)) {
        writeLog('D', kFunction, "Cancel command received");
        m_queue.clear();
    } else if (std::holds_alternative<CQuitCommand>(command)) {
        writeLog('D', kFunction, "Quit command received");
        m_queue.disconnect(this);
        m_queue.clear();
        QCoreApplication::quit();
    } else if (std::holds_alternative<CCrashCommand>(command)) {
        writeLog('D', kFunction, "Simulating crash in image saver");
        std::abort();
    } else {
        CHECK(kFunction, false, "Not a command for the saver");
    }
}

void CImageSaverApplication::onReported(const CApplicationCommand &report)
{
    const auto *progress = std::get_if<CProcessingProgressCommand>(&report);
    const bool isDone = progress && progress->totalCount == 0 && m_queue.isIdle();
    if (m_isAlone) {
        if (isDone)
            QCoreApplication::quit();
        return;
    }
    if (isDone)
        m_idleTimer.start();
    m_link.sendCommand(report);
}

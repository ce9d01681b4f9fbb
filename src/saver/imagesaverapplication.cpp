#include "imagesaverapplication.h"

#include "saverlink/linkids.h"
#include "utils/log.h"
#include "utils/settings.h"

#include <QCoreApplication>

#include <cstdlib>

using namespace ApplicationCommand;
using namespace BackgroundProcessing;
using namespace JUV_NAMESPACE;
using namespace std::chrono_literals;
using Juv_IPC_Protocol::CDataExchange;

CImageSaverApplication::CImageSaverApplication()
    : m_link(IPC::kSaverId, IPC::kMainProgramId),
      m_idleTimer(CSettings().value("imageSaverIdleTime", 60000).toInt())
{
    connect(&m_idleTimer, &QTimer::timeout, QCoreApplication::instance(), &QCoreApplication::quit);
    for (const auto lost :
         {&CDataExchange::sendingErrorOccurred, &CDataExchange::readingErrorOccurred})
        connect(&m_link, lost, QCoreApplication::instance(), &QCoreApplication::quit);
    connect(&m_link, &CDataExchange::fatalError, QCoreApplication::instance(),
            &QCoreApplication::quit);
    connect(&m_link, &CDataExchange::newCommandRecieved, this,
            &CImageSaverApplication::onNewCommandRecieved);

    connect(&m_queue, &SaveQueue::processingStarted, this,
            [this](const QString &input, const QString &output) {
                m_link.sendCommand(CFileProcessingStartedCommand{input, output});
            });
    connect(&m_queue, &SaveQueue::fileProcessed, this,
            [this](const QString &input, const QString &output, SaveErrorCode error) {
                m_link.sendCommand(CFileProcessingFinishedCommand{input, output, error});
            });
    connect(&m_queue, &SaveQueue::progressChanged, this,
            &CImageSaverApplication::onProcessingProgressChanged);
}

bool CImageSaverApplication::start()
{
    // Its port is read now, while no other main program may start a saver.
    m_link.connectToPeer(10s);
    m_idleTimer.start();
    QString error;
    const bool isListening = m_link.startListening(&error);
    return CHECK("CImageSaverApplication::start", isListening, error);
}

void CImageSaverApplication::onNewCommandRecieved(const CApplicationCommand &command)
{
    constexpr const char *kFunction = "CImageSaverApplication::onNewCommandRecieved";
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

void CImageSaverApplication::onProcessingProgressChanged(double currentFileProgress,
                                                         qsizetype processedFilesCount,
                                                         qsizetype totalFilesCount)
{
    if (totalFilesCount == 0)
        m_idleTimer.start();
    m_link.sendCommand(
        CProcessingProgressCommand{currentFileProgress, processedFilesCount, totalFilesCount});
}

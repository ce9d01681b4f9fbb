#pragma once

#include "savequeue.h"
#include "saverlink/dataexchange.h"
#include "utils/singleshottimer.h"

/// The saver: saves pictures for the main program, and reports the results.
///
/// Quits on command, or after a minute without work. When the main program ends without that
/// command, it saves all pictures that it was given, and quits.
class CImageSaverApplication : public QObject
{
    Q_OBJECT

public:
    CImageSaverApplication();

    /// Connects to the main program, which has opened a socket for its commands and listens at a
    /// port. False when that fails.
    bool start(int commands, quint16 port);

private:
    void readCommands();
    void carryOut(const ApplicationCommand::CApplicationCommand &command);
    void onIdle();
    void onLinkLost();
    void onReported(const ApplicationCommand::CApplicationCommand &report);

    Juv_IPC_Protocol::CDataExchange m_link;
    BackgroundProcessing::SaveQueue m_queue;
    SingleshotTimer m_idleTimer;
    SingleshotTimer m_lossTimer{100}; // until the next check whether the main program still runs
    int m_commands = -1;              // the socket
    qint64 m_mainProgram = 0;         // its process id, or 0 when it had ended already
    bool m_isAlone = false;           // the main program has gone
};

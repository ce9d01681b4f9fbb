#pragma once

#include "savequeue.h"
#include "saverlink/dataexchange.h"
#include "utils/singleshottimer.h"

/// The saver: takes pictures from the main program, and tells it what becomes of them.
///
/// Quits when it is told to, or when it has had nothing to do for a minute. When the main program
/// ends without a word, it saves all that it was given, and quits.
class CImageSaverApplication : public QObject
{
    Q_OBJECT

public:
    CImageSaverApplication();

    /// Links up with the main program, which has opened a socket for its commands and listens at a
    /// port. False when that doesn't work.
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
    SingleshotTimer m_lossTimer{100}; // until the next look whether the main program lives
    int m_commands = -1;              // the socket
    qint64 m_mainProgram = 0;         // none when it ended before we came
    bool m_isAlone = false;           // the main program has gone
};

#pragma once

#include "savequeue.h"
#include "saverlink/dataexchange.h"
#include "utils/singleshottimer.h"

/// The saver: takes pictures from the main program, and tells it what becomes of them.
///
/// Quits when it is told to, or when it has had nothing to do for a minute. When it loses the main
/// program it saves what it has, and quits.
class CImageSaverApplication : public QObject
{
    Q_OBJECT

public:
    CImageSaverApplication();

    /// Exchanges ports with the main program, through the standard streams that it has given us,
    /// and learns its first command. False when that doesn't work.
    bool start();

private:
    void onNewCommandRecieved(const ApplicationCommand::CApplicationCommand &command);
    void onLinkLost();
    void onReported(const ApplicationCommand::CApplicationCommand &report);

    Juv_IPC_Protocol::CDataExchange m_link;
    BackgroundProcessing::SaveQueue m_queue;
    SingleshotTimer m_idleTimer;
    std::optional<ApplicationCommand::CApplicationCommand> m_first; // until the link brings it
    bool m_isAlone = false;                                         // the main program has gone
};

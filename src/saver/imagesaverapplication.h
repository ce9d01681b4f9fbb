#pragma once

#include "savequeue.h"
#include "saverlink/dataexchange.h"
#include "utils/singleshottimer.h"

/// The saver: takes pictures from the main program, and tells it what becomes of them.
///
/// Quits when it is told to, when it has lost the main program, or when it has had nothing to do
/// for a minute.
class CImageSaverApplication : public QObject
{
    Q_OBJECT

public:
    CImageSaverApplication();

    /// False when the main program has no way to reach us.
    bool start();

private:
    void onNewCommandRecieved(const ApplicationCommand::CApplicationCommand &command);
    void onProcessingProgressChanged(double currentFileProgress, qsizetype processedFilesCount,
                                     qsizetype totalFilesCount);

    Juv_IPC_Protocol::CDataExchange m_link;
    BackgroundProcessing::SaveQueue m_queue;
    SingleshotTimer m_idleTimer;
};

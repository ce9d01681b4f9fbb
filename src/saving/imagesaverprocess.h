#pragma once

#include "saverlink/dataexchange.h"
#include "utils/singleshottimer.h"

#include <QFile>
#include <QProcess>

#include <memory>

/// One run of the saver program, and the link to it.
class CImageSaverProcess : public QObject
{
    Q_OBJECT

public:
    enum class End {
        Unreachable, ///< there never was a connection
        Finished,
        Crashed, ///< or was killed
    };

    CImageSaverProcess();
    /// Tells the saver to quit, and leaves it a moment for that.
    ~CImageSaverProcess() override;

    /// Whatever fails ends in `closed`, which never comes before this returns.
    void start();
    /// The saver carries it out when it is ready, also should this program be killed before.
    void sendCommand(const ApplicationCommand::CApplicationCommand &command);
    /// Tells the saver to quit, without waiting. Nothing is heard of it any more.
    void leave();

signals:
    void newCommandRecieved(const ApplicationCommand::CApplicationCommand &command);
    /// Nobody will answer any more. Comes once.
    void closed(CImageSaverProcess::End end);

private:
    void readPort();
    void onLinkBroken();
    void onUnreachable(const QString &reason);
    void onFinished();

    QFile m_commands; // in memory; what the saver reads as its standard input
    Juv_IPC_Protocol::CDataExchange m_link;
    std::unique_ptr<QProcess> m_process; // null once it was left
    SingleshotTimer m_startTimer{10000};
    SingleshotTimer m_endTimer{5000};
};

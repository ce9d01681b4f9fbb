#pragma once

#include "framework/descriptor.h"
#include "saverlink/dataexchange.h"
#include "utils/singleshottimer.h"

#include <QProcess>

#include <memory>
#include <optional>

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

    /// The saver carries it out when it is ready, also should this program be killed before. The
    /// first command is to be there before the start. False when the saver is ending, or hangs.
    bool sendCommand(const ApplicationCommand::CApplicationCommand &command);
    /// Whatever fails ends in `closed`, which never comes before this returns.
    void start();
    /// Tells the saver to quit, without waiting. Nothing is heard of it any more.
    void leave();

signals:
    void newCommandRecieved(const ApplicationCommand::CApplicationCommand &command);
    /// Nobody will answer any more. Comes once.
    void closed(CImageSaverProcess::End end);

private:
    void readPort();
    void onLinkBroken();
    void end();
    void onUnreachable(const QString &reason);
    void onFinished();

    std::optional<Juv::Descriptor> m_commands; // a socket
    std::optional<Juv::Descriptor> m_saverEnd; // of that socket, until the saver has it
    Juv_IPC_Protocol::CDataExchange m_link;
    std::unique_ptr<QProcess> m_process; // null once it was left
    SingleshotTimer m_startTimer{10000};
    SingleshotTimer m_endTimer{5000};
};

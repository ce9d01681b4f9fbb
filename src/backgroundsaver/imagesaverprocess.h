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
    /// Asks the saver to quit, and gives it a moment for that.
    ~CImageSaverProcess() override;

    /// The saver carries it out when it is ready, even if this program is killed before. Send the
    /// first command before the start. False when the saver is ending, or hangs.
    bool sendCommand(const ApplicationCommand::CApplicationCommand &command);
    /// On any failure `closed` is emitted, but never before this returns.
    void start();
    /// Asks the saver to quit, without waiting. No more signals are emitted.
    void leave();

signals:
    void newCommandRecieved(const ApplicationCommand::CApplicationCommand &command);
    /// The saver won't report anything any more. Emitted once.
    void closed(CImageSaverProcess::End end);

private:
    void readPort();
    void onLinkBroken();
    void end();
    void onUnreachable(const QString &reason);
    void onFinished();

    std::optional<Juv::Descriptor> m_commands; // a socket
    std::optional<Juv::Descriptor> m_saverEnd; // the other end of it, until the saver has it
    Juv_IPC_Protocol::CDataExchange m_link;
    std::unique_ptr<QProcess> m_process; // null once it was left
    SingleshotTimer m_startTimer{10000};
    SingleshotTimer m_endTimer{5000};
};

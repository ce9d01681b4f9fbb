#pragma once

#include "saverlink/dataexchange.h"

#include <QProcess>

#include <memory>

class QLockFile;

/// One run of the saver program, and the link to it.
class CImageSaverProcess : public QObject
{
    Q_OBJECT

public:
    CImageSaverProcess();
    /// Tells the saver to quit.
    ~CImageSaverProcess() override;

    /// False when there is no saver. What fails later ends in `closed`.
    bool start();
    /// Commands wait here until the saver is ready.
    void sendCommand(const ApplicationCommand::CApplicationCommand &command);

    /// Whether the saver is about to end: no command will reach it any more.
    bool isClosing() const { return m_closing; }
    void waitForEnd();

signals:
    void newCommandRecieved(const ApplicationCommand::CApplicationCommand &command);
    /// The saver has ended, or couldn't be started. Comes once.
    void closed();

private:
    void launch(const QString &program);
    void onLinkBroken();
    void onEnded();

    std::shared_ptr<QLockFile> m_startLock; // until there is a connection
    Juv_IPC_Protocol::CDataExchange m_link;
    std::unique_ptr<QProcess> m_process;
    bool m_closing = false;
};

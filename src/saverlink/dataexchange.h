#pragma once

#include "commands.h"
#include "transportgate.h"

namespace Juv_IPC_Protocol {

/// Exchanges commands with the program at the other end of the link.
class CDataExchange : public IPC::CTransportGate
{
    Q_OBJECT

public:
    CDataExchange(const QString &id, const QString &peerId, QObject *parent = nullptr);

    void sendCommand(const ApplicationCommand::CApplicationCommand &command);

signals:
    void newCommandRecieved(const ApplicationCommand::CApplicationCommand &command);

private:
    void dispatch(const QString &senderId, const QByteArray &data);

    const QString m_peerId;
};

} // namespace Juv_IPC_Protocol

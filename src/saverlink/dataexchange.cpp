#include "dataexchange.h"

#include "utils/log.h"

using namespace JUV_NAMESPACE;

namespace Juv_IPC_Protocol {

CDataExchange::CDataExchange(const QString &id, const QString &peerId, QObject *parent)
    : CTransportGate(id, parent), m_peerId(peerId)
{
    connect(this, &CTransportGate::incomingDataReceived, this, &CDataExchange::dispatch);
    connect(this, &CTransportGate::sendingErrorOccurred, [](const QString &error) {
        writeLog('E', "Juv_IPC_Protocol::CDataExchange", "IPC sending error occurred: " + error);
    });
    connect(this, &CTransportGate::readingErrorOccurred, [](const QString &error) {
        writeLog('E', "Juv_IPC_Protocol::CDataExchange", "IPC reading error occurred: " + error);
    });
}

void CDataExchange::sendCommand(const ApplicationCommand::CApplicationCommand &command)
{
    sendData(toProtocolData(command).toByteArray());
}

void CDataExchange::dispatch(const QString &senderId, const QByteArray &data)
{
    constexpr const char *kFunction = "Juv_IPC_Protocol::CDataExchange::dispatch";
    if (!CHECK(kFunction, !senderId.isEmpty(), "Sender id is empty"))
        return;
    CHECK(kFunction, senderId == m_peerId, senderId);
    const auto record = IPC::CProtocolData::fromByteArray(data);
    if (!record)
        return;
    if (const auto command = ApplicationCommand::fromProtocolData(*record))
        emit newCommandRecieved(*command);
}

} // namespace Juv_IPC_Protocol

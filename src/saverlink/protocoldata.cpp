#include "protocoldata.h"

#include "utils/log.h"
#include "utils/productname.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace IPC {

namespace {

const QString kDataId = QStringLiteral("_JsonDataId");
const QString kCommandVersion = QStringLiteral("_JsonCommandVersion");
const QString kCommandPriority = QStringLiteral("_JsonCommandPriority");

} // namespace

CProtocolData::CProtocolData(const QString &id, int priority) : m_id(id), m_priority(priority)
{
    CHECK("IPC::CProtocolData::CProtocolData", !id.isEmpty());
}

void CProtocolData::addKey(const QString &key, const QVariant &value)
{
    if (CHECK("IPC::CProtocolData::addKey", !key.isEmpty(), "empty JSON key"))
        m_keys.insert(key, QJsonValue::fromVariant(value));
}

QVariant CProtocolData::getKey(const QString &key) const
{
    CHECK("IPC::CProtocolData::getKey", m_keys.contains(key), key);
    return m_keys.value(key).toVariant();
}

QByteArray CProtocolData::toByteArray() const
{
    const QJsonObject header{
        {kDataId, m_id}, {kCommandVersion, productVersion()}, {kCommandPriority, m_priority}};
    return QJsonDocument(QJsonArray{header, m_keys}).toJson(QJsonDocument::Compact);
}

std::optional<CProtocolData> CProtocolData::fromByteArray(const QByteArray &data)
{
    constexpr const char *kFunction = "IPC::CProtocolData::fromByteArray";
    const QJsonDocument document = QJsonDocument::fromJson(data);
    if (!CHECK(kFunction, !data.isEmpty(), "Empty data") ||
        !CHECK(kFunction, document.isArray(), "Invalid data"))
        return {};
    const QJsonArray parts = document.array();
    if (!CHECK(kFunction, parts.size() == 2,
               QString("invalid JSON data size: %1").arg(parts.size())))
        return {};

    const QJsonObject header = parts[0].toObject();
    const bool isComplete = header.contains(kDataId) && header.contains(kCommandVersion) &&
                            header.contains(kCommandPriority);
    if (!CHECK(kFunction, isComplete, "invalid JSON data format") ||
        !CHECK(kFunction, header[kCommandVersion].toString() == productVersion(),
               "wrong protocol version"))
        return {};

    CProtocolData result(header[kDataId].toString(), header[kCommandPriority].toInt());
    result.m_keys = parts[1].toObject();
    return result;
}

} // namespace IPC

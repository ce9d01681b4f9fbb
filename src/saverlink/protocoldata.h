#pragma once

#include <QByteArray>
#include <QJsonObject>
#include <QVariant>

#include <optional>

namespace IPC {

/// A named record of values, as it travels between programs of the same version: compact JSON text.
class CProtocolData
{
public:
    explicit CProtocolData(const QString &id, int priority = 0);

    const QString &id() const { return m_id; }
    int priority() const { return m_priority; }

    void addKey(const QString &key, const QVariant &value);
    /// Invalid for a key that isn't there, which is logged.
    QVariant getKey(const QString &key) const;

    QByteArray toByteArray() const;
    /// None for anything but a record of this version; the log says why.
    static std::optional<CProtocolData> fromByteArray(const QByteArray &data);

private:
    QString m_id;
    int m_priority;
    QJsonObject m_keys;
};

} // namespace IPC

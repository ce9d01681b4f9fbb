#pragma once

#include "serializableinterface.h"

#include <QDataStream>
#include <QIODevice>
#include <QVariantMap>

#include <optional>
#include <tuple>

class QWidget;

/// Values one after another, as a piece of data that any version of Qt reads alike.
template <typename... Values>
QByteArray writeValues(const Values &...values)
{
    QByteArray data;
    QDataStream stream(&data, QIODevice::WriteOnly);
    stream.setVersion(QDataStream::Qt_6_0);
    (stream << ... << values);
    return data;
}

/// What `writeValues` made of values of these types; nothing when the data can't be read.
template <typename... Values>
std::optional<std::tuple<Values...>> readValues(const QByteArray &data)
{
    QDataStream stream(data);
    stream.setVersion(QDataStream::Qt_6_0);
    std::tuple<Values...> values;
    std::apply([&stream](Values &...value) { (stream >> ... >> value); }, values);
    if (stream.status() != QDataStream::Ok)
        return {};
    return values;
}

/// States by the keys of their owners, written like the values above.
QByteArray writeStates(const QVariantMap &states);
/// Empty when the data can't be read.
QVariantMap readStates(const QByteArray &data);

/// A state that can be locked, and then serializes to nothing.
class SerializableLockImpl : public ISerializableInterface
{
public:
    QByteArray serialize() const override;

    virtual QByteArray serializeState() const { return {}; }

protected:
    bool m_serializationLocked = false;
};

/// What a widget adds: its own few values, without those of its children.
class ISerializableUiInterface : public SerializableLockImpl
{
public:
    virtual QByteArray serializeExclusive() { return {}; }
    /// The data is from `serializeExclusive`, or damaged, which `readValues` notices.
    virtual void deserializeExclusive(const QByteArray & /*data*/, bool /*needProcessing*/,
                                      const QString & /*actionText*/)
    {
    }
    virtual bool isSerializable() const = 0;
    virtual QWidget *formWidget() = 0;
};

/// Serializes a form: the widget itself and every serializable widget inside it, however deep.
///
/// Widgets are told apart by their property "GUID". One whose property "Serializable" is false
/// takes no part. A widget class names both interfaces:
///     class Check : public QCheckBox, public SerializableUiImpl
///     {
///         Q_OBJECT
///         Q_INTERFACES(SerializableUiImpl ISerializableInterface)
class SerializableUiImpl : public ISerializableUiInterface
{
public:
    QByteArray serialize() const override;
    void deserialize(const QByteArray &data, bool needProcessing,
                     const QString &actionText) override;
    QString identifier() const override;
    bool isSerializable() const override;

    void markNotSerializable();
};

Q_DECLARE_INTERFACE(SerializableUiImpl, "CACFA073-CC06-41BD-A594-F56B26D0B697")

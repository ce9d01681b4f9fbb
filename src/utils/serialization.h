#pragma once

#include <QByteArray>
#include <QObject>
#include <QString>

class QWidget;

/// An object whose whole state can be kept in a snapshot and brought back.
class ISerializableInterface
{
public:
    virtual ~ISerializableInterface() = default;

    virtual QByteArray serialize() = 0;
    /// `needProcessing` tells that the picture must be processed again afterwards, `actionText`
    /// which step is undone or redone. Data that can't be read changes nothing.
    virtual void deserialize(const QByteArray &data, bool needProcessing,
                             const QString &actionText) = 0;
    /// The key of the object's state in a snapshot.
    virtual QString identifier() const = 0;
};

/// A state that can be locked, and then serializes to nothing.
class SerializableLockImpl : public ISerializableInterface
{
public:
    QByteArray serialize() override;

    virtual QByteArray serializeState() { return {}; }

protected:
    bool m_serializationLocked = false;
};

/// What a widget adds: its own few values, without those of its children.
class ISerializableUiInterface : public SerializableLockImpl
{
public:
    virtual QByteArray serializeExclusive() { return {}; }
    /// Data comes as `serializeExclusive` gave it, or damaged: check the stream before using it.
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
    QByteArray serialize() override;
    void deserialize(const QByteArray &data, bool needProcessing,
                     const QString &actionText) override;
    QString identifier() const override;
    bool isSerializable() const override;

    void markNotSerializable();
};

Q_DECLARE_INTERFACE(ISerializableInterface, "104F2567-D45C-4219-8719-C5A207397CDC")
Q_DECLARE_INTERFACE(SerializableUiImpl, "CACFA073-CC06-41BD-A594-F56B26D0B697")

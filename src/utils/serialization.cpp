#include "serialization.h"

#include "log.h"

#include <QWidget>

namespace {

// The serializable widgets inside the form, then the form itself.
QList<SerializableUiImpl *> participants(SerializableUiImpl *form)
{
    QList<SerializableUiImpl *> found;
    for (QWidget *child : form->formWidget()->findChildren<QWidget *>()) {
        auto *part = qobject_cast<SerializableUiImpl *>(child);
        if (part && part->isSerializable())
            found += part;
    }
    return found << form;
}

} // namespace

QByteArray writeStates(const QVariantMap &states)
{
    return writeValues(states);
}

QVariantMap readStates(const QByteArray &data)
{
    const auto states = readValues<QVariantMap>(data);
    return states ? std::get<0>(*states) : QVariantMap();
}

QByteArray SerializableLockImpl::serialize() const
{
    return m_serializationLocked ? QByteArray() : serializeState();
}

QByteArray SerializableUiImpl::serialize() const
{
    QVariantMap states;
    // The functions of the widgets aren't const, though nothing is changed here.
    for (SerializableUiImpl *part : participants(const_cast<SerializableUiImpl *>(this))) {
        const QString key = part->identifier();
        CHECK("SerializableUiImpl::serialize", !states.contains(key),
              "GUID already exists. Property in form need to be changed. GUID: " + key);
        states[key] = part->serializeExclusive();
    }
    return writeStates(states);
}

void SerializableUiImpl::deserialize(const QByteArray &data, bool needProcessing,
                                     const QString &actionText)
{
    const QVariantMap states = readStates(data);
    for (SerializableUiImpl *part : participants(this)) {
        if (const auto state = states.constFind(part->identifier()); state != states.cend())
            part->deserializeExclusive(state->toByteArray(), needProcessing, actionText);
    }
}

QString SerializableUiImpl::identifier() const
{
    const auto *object = dynamic_cast<const QObject *>(this);
    const QVariant id = object ? object->property("GUID") : QVariant();
    // An address identifies the object as long as the program runs.
    return id.isValid() ? id.toString() : QString::number(quintptr(this));
}

bool SerializableUiImpl::isSerializable() const
{
    const auto *object = dynamic_cast<const QObject *>(this);
    const QVariant wanted = object ? object->property("Serializable") : QVariant();
    return !wanted.isValid() || wanted.toBool();
}

void SerializableUiImpl::markNotSerializable()
{
    if (auto *object = dynamic_cast<QObject *>(this))
        object->setProperty("Serializable", false);
}

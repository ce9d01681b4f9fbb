#include "serializablecheckbox.h"

#include <QDataStream>
#include <QIODevice>

QByteArray SerializableCheckBox::serializeExclusive()
{
    QByteArray data;
    QDataStream stream(&data, QIODevice::WriteOnly);
    stream.setVersion(QDataStream::Qt_6_0);
    stream << qint32(checkState()) << isEnabledTo(parentWidget());
    return data;
}

void SerializableCheckBox::deserializeExclusive(const QByteArray &data, bool /*needProcessing*/,
                                                const QString & /*actionText*/)
{
    QDataStream stream(data);
    stream.setVersion(QDataStream::Qt_6_0);
    qint32 state = Qt::Unchecked;
    bool enabled = false;
    stream >> state >> enabled;
    if (stream.status() != QDataStream::Ok || state < Qt::Unchecked || state > Qt::Checked)
        return;
    setCheckState(Qt::CheckState(state));
    setEnabled(enabled);
}

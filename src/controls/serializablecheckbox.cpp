#include "serializablecheckbox.h"

QByteArray SerializableCheckBox::serializeExclusive()
{
    return writeValues(qint32(checkState()), isEnabledTo(parentWidget()));
}

void SerializableCheckBox::deserializeExclusive(const QByteArray &data, bool /*needProcessing*/,
                                                const QString & /*actionText*/)
{
    const auto state = readValues<qint32, bool>(data);
    if (!state)
        return;
    const auto &[check, enabled] = *state;
    if (check < Qt::Unchecked || check > Qt::Checked)
        return;
    setCheckState(Qt::CheckState(check));
    setEnabled(enabled);
}

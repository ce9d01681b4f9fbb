#pragma once

#include "utils/serialization.h"

#include <QCheckBox>

/// A check box whose state is a part of its form's.
class SerializableCheckBox : public QCheckBox, public SerializableUiImpl
{
    Q_OBJECT
    Q_INTERFACES(SerializableUiImpl ISerializableInterface)

public:
    using QCheckBox::QCheckBox;

    QWidget *formWidget() override { return this; }
    QByteArray serializeExclusive() override;
    void deserializeExclusive(const QByteArray &data, bool needProcessing,
                              const QString &actionText) override;
};

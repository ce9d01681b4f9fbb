#pragma once

#include "afmodulesmanager.h"
#include "utils/serialization.h"

/// Lets undo steps and saved sessions hold the choice of a calibration module.
class CAFModulesManagerData : public SerializableLockImpl
{
public:
    QByteArray serializeState() const override
    {
        return CAFModulesManager::instance().serializeState();
    }
    void deserialize(const QByteArray &data, bool, const QString &) override
    {
        CAFModulesManager::instance().deserializeState(data);
    }
    QString identifier() const override { return "CAFModulesManager_ID"; }
};

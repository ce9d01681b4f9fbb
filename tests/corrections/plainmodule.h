#pragma once

#include "corrections/basecorrectionmodule.h"

/// A correction module that can be switched on and off, and nothing else.
class PlainModule : public CBaseCorrectionModule
{
public:
    explicit PlainModule(const QString &id) : CBaseCorrectionModule(0), m_id(id) {}

    QString identifier() const override { return m_id; }
    QString title() const override { return m_id; }
    bool isToolBasedCorrection() const override { return true; }
    QByteArray serialize() const override { return "state"; }
    void deserialize(const QByteArray &, bool, const QString &) override {}
    void setModuleEnabled(bool enabled, bool) override { storeModuleEnabled(enabled); }
    void activateCorrection(const QString &) override {}
    void apply(bool *) override {}
    void resetModule(bool) override {}
    CBaseCorrectionSettings *createSettingsWidget(QWidget *) override { return nullptr; }

protected:
    void doInitialize() override {}

private:
    const QString m_id;
};

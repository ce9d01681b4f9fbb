#pragma once

#include "correctionmoduleinterface.h"

/// What all correction modules have in common.
class CBaseCorrectionModule : public ICorrectionModuleInterface
{
    Q_OBJECT

public:
    explicit CBaseCorrectionModule(int moduleType) : m_moduleType(moduleType) {}

    int moduleType() const override { return m_moduleType; }
    bool isToolActive() const override { return true; }
    bool isModuleEnabled() const override { return m_enabled; }
    void setHost(ICorrectionModuleHost *host) final;

    void touchAdditionalControl(const QString &) override {}
    void resetCurrentCorrection() override {}
    void resetForNewImage() override;
    void restoreState(const QByteArray &state) override;

    CBaseCorrectionToolPane *createToolPaneWidget(QWidget *) override { return nullptr; }
    void updateToolIcon() override {}
    COutsidePanelWidget *createOutsidePanelWidget(QWidget *parent) override;

protected:
    /// Runs once, when the host is known.
    virtual void doInitialize() = 0;

    ICorrectionModuleHost *host() const { return m_host; }
    void storeModuleEnabled(bool enabled) { m_enabled = enabled; }

private:
    const int m_moduleType;
    ICorrectionModuleHost *m_host = nullptr;
    bool m_enabled = false;
};

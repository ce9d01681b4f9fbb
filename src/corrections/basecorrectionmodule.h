#pragma once

#include "utils/serializableinterface.h"

#include <QObject>
#include <QStringList>

class CBaseCorrectionSettings;
class CBaseCorrectionToolPane;
class COutsidePanelWidget;
class ICorrectionModuleHost;
class QWidget;

/// One correction that the program offers: perspective, horizon, crop and so on.
///
/// The host switches modules on and off and tells them what the user did; the side panel shows
/// their settings. Modules with a tool work on the picture itself until the tool is applied.
class CBaseCorrectionModule : public QObject, public ISerializableInterface
{
    Q_OBJECT
    Q_INTERFACES(ISerializableInterface)

public:
    explicit CBaseCorrectionModule(int moduleType) : m_moduleType(moduleType) {}

    /// The translated title of the module's panel.
    virtual QString title() const = 0;
    int moduleType() const { return m_moduleType; }
    /// Whether the module has a tool that is opened, then applied or cancelled.
    virtual bool isToolBasedCorrection() const = 0;
    /// Whether the open tool works on the picture with lines, points or frames of its own.
    virtual bool isToolActive() const { return true; }

    void setHost(ICorrectionModuleHost *host);
    bool isModuleEnabled() const { return m_enabled; }
    /// The action holds the module acted on, what was done and its argument; it may be empty.
    virtual void setModuleEnabled(bool enabled, const QStringList &action) = 0;

    /// The user picked a certain correction or tool of the module.
    virtual void activateCorrection(const QString &argument) = 0;
    /// The user moved a slider; the argument names its parameter.
    virtual void touchAdditionalControl(const QString &) {}
    /// Makes the work of the open tool a part of the correction.
    virtual void apply(bool *result = nullptr) = 0;
    /// Back to neutral. With `all`, also what outlives a single correction.
    virtual void resetModule(bool all) = 0;
    /// Undoes what the open tool did, and keeps it open.
    virtual void resetCurrentCorrection() {}
    virtual void resetForNewImage();
    /// Puts the state back that the module had when its tool was opened.
    virtual void restoreState(const QByteArray &state);

    /// Null for modules without a tool.
    virtual CBaseCorrectionToolPane *createToolPaneWidget(QWidget *) { return nullptr; }
    virtual void updateToolIcon() {}
    virtual COutsidePanelWidget *createOutsidePanelWidget(QWidget *parent);
    virtual CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) = 0;

signals:
    void resetForNewImageSignal();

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

#pragma once

#include "utils/serializableinterface.h"

#include <QObject>

class CBaseCorrectionSettings;
class CBaseCorrectionToolPane;
class COutsidePanelWidget;
class ICorrectionModuleHost;
class QWidget;

/// One correction that the program offers: perspective, horizon, crop and so on.
///
/// The host switches modules on and off and passes on to them what the user did; the side panel
/// shows their settings. Modules with a tool work on the picture itself until the tool is applied.
class CBaseCorrectionModule : public QObject, public ISerializableInterface
{
    Q_OBJECT
    Q_INTERFACES(ISerializableInterface)

public:
    explicit CBaseCorrectionModule(int moduleType) : m_moduleType(moduleType) {}

    /// The translated title of the module's panel.
    virtual QString title() const = 0;
    /// The panels are in the order of these numbers.
    int moduleType() const { return m_moduleType; }
    /// Whether the module has a tool that is opened, then applied or cancelled.
    virtual bool isToolBasedCorrection() const = 0;
    /// Whether the open tool works on the picture with lines, points or frames of its own.
    virtual bool isToolActive() const { return true; }
    /// Whether the open tool draws lines that will change the picture's shape. Only an automatic
    /// crop makes sense meanwhile.
    virtual bool changesShape() const { return false; }
    /// Whether the open tool shows what the crop leaves out, too.
    virtual bool needsWholePicture() const { return changesShape(); }

    void setHost(ICorrectionModuleHost *host);
    ICorrectionModuleHost *host() const { return m_host; }
    /// Whether the user works with this module's tool.
    bool isCurrentCorrection() const;
    bool isModuleEnabled() const { return m_enabled; }
    /// `byUser` when the user switched this very module, not as a result of another action.
    virtual void setModuleEnabled(bool enabled, bool byUser) = 0;

    /// The user picked a certain correction or tool of the module.
    virtual void activateCorrection(const QString &argument) = 0;
    /// The user changed an option, mostly by a slider; the argument says which.
    virtual void touchAdditionalControl(const QString &) {}
    /// Makes the work of the open tool a part of the correction.
    virtual void apply(bool *result = nullptr) = 0;
    /// Back to neutral. With `all`, also what outlives a single correction.
    virtual void resetModule(bool all) = 0;
    /// Undoes what the open tool did, and keeps it open.
    virtual void resetCurrentCorrection() {}
    /// Most corrections are off until the user asks for them.
    virtual void resetForNewImage();
    /// Puts the state back that the module had when its tool was opened.
    virtual void restoreState(const QByteArray &state);

    /// Null for modules without a tool.
    virtual CBaseCorrectionToolPane *createToolPaneWidget(QWidget *) { return nullptr; }
    virtual void updateToolIcon() {}
    virtual COutsidePanelWidget *createOutsidePanelWidget(QWidget *parent);
    virtual CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) = 0;

signals:
    // For the module's panel
    void resetForNewImageSignal();
    void resetModuleUI();
    /// Not by an action of the user. The host emits it after it has restored a state.
    void stateChanged();

protected:
    /// Runs once, when the host is known.
    virtual void doInitialize() = 0;

    void storeModuleEnabled(bool enabled) { m_enabled = enabled; }
    /// The key in saved states for whether the module is on.
    static inline const QString kEnabled = QStringLiteral("baseCorrection");

private:
    const int m_moduleType;
    ICorrectionModuleHost *m_host = nullptr;
    bool m_enabled = false;
};

#pragma once

#include "utils/serialization.h"

#include <QWidget>

class ICorrectionModuleHost;
class CBaseCorrectionModule;
class QCheckBox;
class QLabel;
class QPushButton;
class QToolButton;

/// The frame around the settings panel of a correction module.
///
/// Above the panel it has a header to fold it, switch the correction on and reset it; below, a
/// button that shows or hides the panel's additional options. Each click becomes an action of the
/// host and, where something changed, an undo step.
class COutsidePanelWidget : public QWidget, public SerializableUiImpl
{
    Q_OBJECT
    Q_INTERFACES(SerializableUiImpl ISerializableInterface)

public:
    explicit COutsidePanelWidget(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~COutsidePanelWidget() override;

    /// Fills the frame, once. Returns the module's settings panel.
    QWidget *setCorrectionModule(CBaseCorrectionModule *module, ICorrectionModuleHost *host);

    QWidget *formWidget() override { return this; }
    QByteArray serializeExclusive() override;
    void deserializeExclusive(const QByteArray &data, bool needProcessing,
                              const QString &actionText) override;

public slots:
    void onCorrectionOrModuleStateChanged();
    void onModuleEnabled(bool enabled);
    void onReset();

    void onSetExpanded(bool expanded);
    void onHideShowAdditionalOptions();
    /// Shows the button for the additional options, and the row that holds it.
    void setBottomControlsVisible(bool showButton, bool showTheHoleControl);
    void showBottomControls();

    void onEnableAdditionalHeaderControl(bool enable);
    void clickAdditionalHeaderControl();

    bool isExpanded() const;
    bool isModuleEnabled() const;
    bool isAdditionalHeaderControlEnabled() const;
    bool isAdditionalHeaderControlVisible() const;

signals:
    void showAdditionalOptions(bool show);
    void heightIsChanged();
    void onCreateUndoCommand(QString text);
    void toolWasActivated(bool act);
    void additionalHeaderButtonClicked();

protected:
    /// Whether the button for the additional options stays hidden when a state is restored.
    virtual bool hideAdditionalOptionsButton() const { return false; }
    /// A button in the header that modules may use; hidden until they show it.
    QPushButton *additionalHeaderControl() const { return m_additionalHeaderControl; }

    /// Sets all texts. It follows the language, and what is folded.
    virtual void retranslate();
    void resizeEvent(QResizeEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    QWidget *createHeader();
    QWidget *createBottomRow();
    void setOptionsHidden(bool hidden);
    void loadState();
    void saveState() const;

    CBaseCorrectionModule *m_module = nullptr;
    ICorrectionModuleHost *m_host = nullptr;

    QCheckBox *m_expanded;
    QCheckBox *m_enabled;
    QLabel *m_title;
    QPushButton *m_additionalHeaderControl;
    QPushButton *m_reset;
    QWidget *m_central;
    QWidget *m_bottomRow;
    QToolButton *m_additionalOptions;

    bool m_optionsHidden = false;
    bool m_optionsButtonHidden = false;
    bool m_bottomRowHidden = false;
};

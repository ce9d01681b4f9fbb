#pragma once

#include "bridge/cedualstring.h"
#include "toolbuttonrow.h"
#include "useraction.h"

#include <QWidget>

class CBaseCorrectionModule;
class CESlider;
class CorrectionInfoWidget;
class CUndoCommand;
class ICorrectionModuleHost;
class QVBoxLayout;

/// The settings panel of a correction module.
///
/// Sliders write their parameter to the engine; when it was the user who moved them, the host is
/// notified, too.
class CBaseCorrectionSettings : public QWidget
{
    Q_OBJECT

public:
    CBaseCorrectionSettings(CBaseCorrectionModule &module, QWidget *parent);

    ICorrectionModuleHost *host() const { return m_host; }
    /// Of the module.
    const QString &name() const { return m_name; }

    bool isInfoWidgetIsVisible() const;
    /// The panel's message about the picture; empty for panels without one.
    QString infoWidgetMessage() const;

public slots:
    /// Brings the controls in line with the module.
    virtual void modulesStateWasChanged() = 0;
    /// True for panels without such options.
    bool isAdditionalOptionsShown() const;
    /// Called by the button below the panel. Panels whose property "ShowHideController" is false
    /// begin without it.
    virtual void onShowAdditionalOptions(bool show);

    virtual void sliderValueChanged(CCEDualString parameter, int value);
    virtual void sliderValueChanged(CCEDualString parameter, double value);
    virtual void onSliderValueChangedManually(CCEDualString parameter);
    /// Sends the sliders' values to the engine again.
    virtual void actualizeSlidersVAlue();

    virtual void moduleReseted();
    virtual void resetWidgetControls();
    virtual void onResetForNewImage() { m_infoDismissed = false; }
    virtual void onToolWasActivated(bool activated);
    virtual void onAdditionalHeaderButtonClicked() {}
    virtual void onInfoLinkWasClicked();

signals:
    void setBottomControlsVisible(bool showButton, bool showTheHoleControl);
    void showBottomControls();
    void onCreateUndoCommand(QString text);
    void onPushUndoCommand(CUndoCommand *command);
    void enableAdditionalHeaderControl(bool enable);

protected:
    /// Sets all texts. Panels call it when they are built; after that it follows the language.
    virtual void retranslate() {}
    void changeEvent(QEvent *event) override;

    /// Lays out the panel or a part of it, from the top and without gaps.
    static QVBoxLayout *createColumn(QWidget *widget, const QMargins &margins);
    /// The left margin of all panels.
    static constexpr int kIndent = 19;

    /// The part of the panel that the button below it shows and hides.
    void setAdditionalOptions(QWidget *options) { m_additionalOptions = options; }

    /// Makes the panel's tool buttons. Clicks on them come to the two functions below, unless no
    /// picture is there.
    ToolButtonRow *createTools(const char *autoName, const QList<ToolButtonRow::Tool> &tools);
    virtual void onToolClicked(int /*tool*/, bool /*on*/) {}
    virtual void onAutoClicked(bool /*on*/) {}

    /// Creates the panel's message about the picture. While a tool is open it says when the lens's
    /// field of view is only guessed, unless `onToolWasActivated` has another use for it.
    CorrectionInfoWidget *createInfoWidget();

    /// Reports to the host what the user did with the module.
    void act(UserAction action, const QString &argument = {});

    /// Connects one of the panel's sliders. The identifier is that of its saved state.
    void setUpSlider(CESlider &slider, CCEDualString parameter, const char *guid);
    virtual void resetColorSliders();
    void makeUserSliderAction(CCEDualString parameter);

private:
    template <typename Change>
    void changeParameter(CCEDualString parameter, Change change);
    void hideInfoWidget();
    bool isFieldOfViewInfoNeeded() const;

    ICorrectionModuleHost *m_host;
    QString m_name;
    QWidget *m_additionalOptions = nullptr;
    CorrectionInfoWidget *m_infoWidget = nullptr;
    bool m_infoDismissed = false;
    bool m_byProgram = false; // sliders move, but not by the user's hand
};

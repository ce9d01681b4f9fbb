#pragma once

#include "controls/rangemapper.h"
#include "corrections/basecorrectionsettings.h"
#include "perspectivemodes.h"
#include "utils/serialization.h"

class CIntegerBubbleCESlider;
class CKeystoningCorrection;
class CStyledComboBox;
class CorrectionInfoWidget;
class QLabel;
class QVBoxLayout;

/// The panel of the perspective correction: its tools, the automatic modes and the sliders.
class CKeystoningSettings : public CBaseCorrectionSettings, public SerializableUiImpl
{
    Q_OBJECT
    Q_INTERFACES(SerializableUiImpl ISerializableInterface)

public:
    CKeystoningSettings(CKeystoningCorrection &module, QWidget *parent);

    QWidget *formWidget() override { return this; }
    QByteArray serializeExclusive() override;
    void deserializeExclusive(const QByteArray &data, bool needProcessing,
                              const QString &actionText) override;

public slots:
    void modulesStateWasChanged() override;
    void resetWidgetControls() override;
    void sliderValueChanged(CCEDualString parameter, int value) override;

protected:
    void retranslate() override;
    void onToolClicked(int tool, bool on) override;
    void onAutoClicked(bool on) override;

private:
    void addSlider(CCEDualString parameter, const TSliderDescription<int> &range, const char *guid,
                   QVBoxLayout *layout);
    void createAutoModes(QVBoxLayout *layout);
    void showSliderValues();

    void onAutoModeChosen();
    bool applyAutoCorrection();
    bool isAutomaticInForce() const;
    Keystoning::Mode currentAutoMode() const;
    void setCurrentAutoMode(Keystoning::Mode mode);

    CKeystoningCorrection &m_module;
    ToolButtonRow *m_tools;
    CorrectionInfoWidget *m_info;
    QLabel *m_autoModeLabel;
    CStyledComboBox *m_autoMode;
    QList<CIntegerBubbleCESlider *> m_sliders;
    bool m_sliderMoves = false;
};

#pragma once

#include "corrections/basecorrectionsettings.h"

class CAnamorphosisCorrection;
class CIntegerBubbleCESlider;
class CorrectionInfoWidget;
class QVBoxLayout;

/// The panel of the correction of stretched volumes: its two tools, and how strong they are.
class CAnamorphosisSettings : public CBaseCorrectionSettings
{
    Q_OBJECT

public:
    CAnamorphosisSettings(CAnamorphosisCorrection &module, QWidget *parent);

    bool isAdditionalOptionsShown() const;

public slots:
    void modulesStateWasChanged() override;
    void resetWidgetControls() override;
    void onShowAdditionalOptions(bool show) override;

protected:
    void createFieldOfViewNotWellEstimatedInfoWidget() override;
    void retranslate() override;
    void onToolClicked(int tool, bool on) override;

private:
    CIntegerBubbleCESlider *createSlider(CCEDualString parameter, int defaultValue,
                                         const char *guid);
    void retranslateInfo();

    const CAnamorphosisCorrection &m_module;
    ToolButtonRow *m_tools;
    QVBoxLayout *m_infoPlace;
    CorrectionInfoWidget *m_info = nullptr;
    QWidget *m_options;
    CIntegerBubbleCESlider *m_horizontalIntensity;
    CIntegerBubbleCESlider *m_verticalIntensity;
    CIntegerBubbleCESlider *m_diagonalIntensity;
    bool m_optionsShown = false;
};

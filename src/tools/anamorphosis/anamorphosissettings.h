#pragma once

#include "corrections/basecorrectionsettings.h"

class CAnamorphosisCorrection;
class CIntegerBubbleCESlider;
class CorrectionInfoWidget;

/// The panel of the correction of stretched volumes: its two tools, and how strong they are.
class CAnamorphosisSettings : public CBaseCorrectionSettings
{
    Q_OBJECT

public:
    CAnamorphosisSettings(CAnamorphosisCorrection &module, QWidget *parent);

public slots:
    void modulesStateWasChanged() override;
    void onShowAdditionalOptions(bool show) override;

protected:
    void retranslate() override;
    void onToolClicked(int tool, bool on) override;

private:
    CIntegerBubbleCESlider *createSlider(CCEDualString parameter, int defaultValue,
                                         const char *guid);

    const CAnamorphosisCorrection &m_module;
    ToolButtonRow *m_tools;
    CorrectionInfoWidget *m_info;
    QWidget *m_options;
    CIntegerBubbleCESlider *m_horizontalIntensity;
    CIntegerBubbleCESlider *m_verticalIntensity;
    CIntegerBubbleCESlider *m_diagonalIntensity;
    bool m_optionsShown = false;
};

#pragma once

#include "corrections/basecorrectionsettings.h"

class CFloatBubbleCESlider;
class CHorizonCorrection;

/// The panel of the horizon: its tools, and the angle of the picture.
class CHorizonSettings : public CBaseCorrectionSettings
{
    Q_OBJECT

public:
    CHorizonSettings(CHorizonCorrection &module, QWidget *parent);

public slots:
    void modulesStateWasChanged() override;
    void sliderValueChanged(CCEDualString parameter, double angle) override;

protected:
    void retranslate() override;
    void onToolClicked(int tool, bool on) override;
    void onAutoClicked(bool on) override;

private:
    void setRotationAngle(double angle);

    CHorizonCorrection &m_module;
    ToolButtonRow *m_tools;
    CFloatBubbleCESlider *m_angle;
};

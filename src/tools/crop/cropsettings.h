#pragma once

#include "corrections/basecorrectionsettings.h"

class ARWidget;
class CCropCorrection;
class QCheckBox;
class QLabel;

/// The settings panel of the crop.
class CCropSettings : public CBaseCorrectionSettings
{
    Q_OBJECT

public:
    CCropSettings(CCropCorrection &module, QWidget *parent);

    QString aspectRatioText() const;

public slots:
    void modulesStateWasChanged() override;

protected:
    void retranslate() override;
    void onToolClicked(int tool, bool on) override;
    void onAutoClicked(bool on) override;

private:
    void createControls();

    void onAspectRatioChangedManually(double ratio);
    void onConstrainToImageChangedManually(bool constrain);

    void showRatio();

    CCropCorrection &m_module;
    ToolButtonRow *m_tools;
    QLabel *m_ratioLabel;
    ARWidget *m_ratio;
    QCheckBox *m_constrain;
};

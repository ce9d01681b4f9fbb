#pragma once

#include "corrections/basecorrectionsettings.h"

class CDistortionCorrection;
class CFloatBubbleCESlider;
class CorrectionInfoWidget;
class QButtonGroup;
class QLabel;

/// The panel of the distortion correction: automatic, or by hand for one of three faults.
///
/// For the automatic correction it finds a calibration module, and says when there is none.
class CDistortionSettings : public CBaseCorrectionSettings
{
    Q_OBJECT

public:
    CDistortionSettings(CDistortionCorrection &module, QWidget *parent);

    /// The name of the file from which the automatic correction takes camera and lens.
    QString getFileNameInDistortionPalette() const;

public slots:
    void modulesStateWasChanged() override;
    void moduleReseted() override;
    void resetWidgetControls() override;
    void actualizeSlidersVAlue() override;
    void onShowAdditionalOptions(bool show) override;
    void onToolWasActivated(bool) override {} // has nothing to ask about the field of view
    void onInfoLinkWasClicked() override;
    void onAdditionalHeaderButtonClicked() override;
    void onResetForNewImage() override;

protected:
    void resetColorSliders() override;
    void retranslate() override;
    void onToolClicked(int tool, bool on) override;
    void onAutoClicked(bool on) override;

private:
    QWidget *createAutomaticOptions();
    QWidget *createManualOptions();

    void chooseKind(int kind);

    /// What keeps the automatic correction from working, if anything does.
    void showCalibrationMessage();
    void showCalibration();

    const CDistortionCorrection &m_module;
    ToolButtonRow *m_tools;
    CorrectionInfoWidget *m_info;
    QWidget *m_options;
    QWidget *m_autoOptions;
    CFloatBubbleCESlider *m_autoIntensity;
    QLabel *m_camera;
    QLabel *m_lens;
    QLabel *m_original;
    QWidget *m_manualOptions;
    CFloatBubbleCESlider *m_manualIntensity;
    QButtonGroup *m_kinds;
    bool m_optionsShown = false;
    bool m_messageDismissed = false; // until the next picture
};

#pragma once

#include "corrections/basecorrectionsettings.h"

class CStyledComboBox;
class CTiltShiftCorrection;
class QCheckBox;
class QLabel;

/// The panel of the miniature effect: its tool, the shape of the blur, and what is symmetric.
class CTiltShiftSettings : public CBaseCorrectionSettings
{
    Q_OBJECT

public:
    CTiltShiftSettings(CTiltShiftCorrection &module, QWidget *parent);

public slots:
    void modulesStateWasChanged() override;

protected:
    void retranslate() override;
    void onToolClicked(int tool, bool on) override;

private:
    void createControls();

    void onPosSymmetricitychanged(bool checked);
    void onBlurSymmetricityChanged(bool checked);
    void onBlurShapeChosen(int index);
    /// The user changes something about the tool, which opens it.
    void touchTool();

    CTiltShiftCorrection &m_module;
    ToolButtonRow *m_tools;
    QLabel *m_blurShapeLabel;
    CStyledComboBox *m_blurShape;
    QCheckBox *m_posSymmetric;
    QCheckBox *m_blurSymmetric;
};

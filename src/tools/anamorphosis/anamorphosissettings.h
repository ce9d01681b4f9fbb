#pragma once

#include "corrections/basecorrectionsettings.h"

class CAnamorphosisCorrection;
class CHiDpiPaletteToolButton;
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

private:
    CHiDpiPaletteToolButton *createTool(const char *name, const QString &tool, const char *undoName,
                                        const char *icon);
    CIntegerBubbleCESlider *createSlider(CCEDualString parameter, int defaultValue,
                                         const char *guid);
    void onToolToggled(const QString &tool, const QString &undoName, bool on);
    void retranslateInfo();

    const CAnamorphosisCorrection &m_module;
    CHiDpiPaletteToolButton *m_horizontalVertical;
    CHiDpiPaletteToolButton *m_diagonal;
    QVBoxLayout *m_infoPlace;
    CorrectionInfoWidget *m_info = nullptr;
    QWidget *m_options;
    CIntegerBubbleCESlider *m_horizontalIntensity;
    CIntegerBubbleCESlider *m_verticalIntensity;
    CIntegerBubbleCESlider *m_diagonalIntensity;
    bool m_optionsShown = false;
};

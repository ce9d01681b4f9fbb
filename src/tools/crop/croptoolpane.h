#pragma once

#include "corrections/basecorrectiontoolpane.h"

class CIntegerBubbleCESlider;
class QCheckBox;
class QLabel;

/// How visible the picture is outside the crop, from 0 to 255, as the user last chose it.
int currentMaskOpacity();

/// The bar over the picture while the crop is placed by hand.
class CCropToolPane : public CBaseCorrectionToolPane
{
    Q_OBJECT

public:
    CCropToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId);

    bool isGridShown() const;

signals:
    void showGrid(bool show);
    void backgroundOpacityChanged(int value);

protected:
    void retranslate() override;

private:
    void createControls();

    QCheckBox *m_showGrid;
    QLabel *m_opacityLabel;
    CIntegerBubbleCESlider *m_opacity;
};

#pragma once

#include "corrections/outsidepanelwidget.h"

/// The frame of the distortion panel. Its header can also delete the calibration module in use.
class DistortionOutsideWidget : public COutsidePanelWidget
{
    Q_OBJECT

public:
    explicit DistortionOutsideWidget(QWidget *parent);

protected:
    void retranslate() override;
};

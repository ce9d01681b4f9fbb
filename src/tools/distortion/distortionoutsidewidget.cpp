#include "distortionoutsidewidget.h"

#include <QPushButton>

DistortionOutsideWidget::DistortionOutsideWidget(QWidget *parent) : COutsidePanelWidget(parent)
{
    additionalHeaderControl()->show();
    additionalHeaderControl()->setEnabled(false);
    retranslate();
}

void DistortionOutsideWidget::retranslate()
{
    additionalHeaderControl()->setToolTip(tr("Delete current Calibrum Module"));
    COutsidePanelWidget::retranslate(); // which screen readers get the tool tip from
}

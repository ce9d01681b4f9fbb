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
    COutsidePanelWidget::retranslate();
    additionalHeaderControl()->setToolTip(tr("Delete current Calibrum Module"));
}

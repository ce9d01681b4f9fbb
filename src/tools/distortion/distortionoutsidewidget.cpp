#include "distortionoutsidewidget.h"

#include <QEvent>
#include <QPushButton>

DistortionOutsideWidget::DistortionOutsideWidget(QWidget *parent) : COutsidePanelWidget(parent)
{
    additionalHeaderControl()->show();
    additionalHeaderControl()->setEnabled(false);
    retranslate();
}

void DistortionOutsideWidget::changeEvent(QEvent *event)
{
    COutsidePanelWidget::changeEvent(event);
    if (event->type() == QEvent::LanguageChange)
        retranslate();
}

void DistortionOutsideWidget::retranslate()
{
    additionalHeaderControl()->setToolTip(tr("Delete current Calibrum Module"));
}

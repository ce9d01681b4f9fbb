#include "basecorrectionmodule.h"

#include "correctionmodulehost.h"
#include "outsidepanelwidget.h"

void CBaseCorrectionModule::setHost(ICorrectionModuleHost *host)
{
    m_host = host;
    doInitialize();
    // By name, as the interface is not the object that has the signal.
    connect(host->getQObject(), SIGNAL(correctionOrModuleStateIsChanged()), this,
            SIGNAL(correctionOrModuleStateIsChanged()));
}

void CBaseCorrectionModule::resetForNewImage()
{
    resetModule(true);
    emit resetForNewImageSignal();
}

void CBaseCorrectionModule::restoreState(const QByteArray &state)
{
    deserialize(state, false, {});
}

COutsidePanelWidget *CBaseCorrectionModule::createOutsidePanelWidget(QWidget *parent)
{
    return new COutsidePanelWidget(parent);
}

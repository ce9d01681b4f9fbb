#include "basecorrectionmodule.h"

#include "outsidepanelwidget.h"

void CBaseCorrectionModule::setHost(ICorrectionModuleHost *host)
{
    m_host = host;
    doInitialize();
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

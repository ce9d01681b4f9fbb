#include "basecorrectionmodule.h"

#include "correctionmodulehostinterface.h"
#include "outsidepanelwidget.h"

void CBaseCorrectionModule::setHost(ICorrectionModuleHost *host)
{
    m_host = host;
    doInitialize();
}

bool CBaseCorrectionModule::isCurrentCorrection() const
{
    return m_host->currentCorrection() == this;
}

void CBaseCorrectionModule::resetForNewImage()
{
    setModuleEnabled(false, false);
    resetModule(true);
    emit resetForNewImageSignal();
}

void CBaseCorrectionModule::restoreState(const QByteArray &state)
{
    deserialize(state, false, {});
    emit stateChanged();
}

COutsidePanelWidget *CBaseCorrectionModule::createOutsidePanelWidget(QWidget *parent)
{
    return new COutsidePanelWidget(parent);
}

#pragma once

#include "corrections/correctionids.h"
#include "tools/common/linetoolpane.h"

/// The bar of the horizon's line tools.
class CHorizonToolPane : public LineToolPane
{
    Q_OBJECT

public:
    CHorizonToolPane(QWidget *parent, ICorrectionModuleHost *host)
        : LineToolPane(parent, host, CorrectionIds::Horizon)
    {
        setObjectName("CHorizonToolPane");
    }
};

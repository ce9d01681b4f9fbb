#include "basecorrectiontoolpane.h"

#include "correctionmodulehostinterface.h"
#include "editor/undocontroller.h"

#include <QEvent>
#include <QPushButton>

CBaseCorrectionToolPane::CBaseCorrectionToolPane(QWidget *parent, ICorrectionModuleHost *host,
                                                 const QString &moduleId)
    : QFrame(parent), m_host(host), m_name(moduleId)
{
    CUndoController &undo = CUndoController::instance();
    connect(this, &CBaseCorrectionToolPane::onCreateUndoCommand, &undo,
            &CUndoController::createUndoCommand);
    connect(this, &CBaseCorrectionToolPane::onPushUndoCommand, &undo,
            &CUndoController::pushUndoCommand);
}

void CBaseCorrectionToolPane::changeEvent(QEvent *event)
{
    QFrame::changeEvent(event);
    if (event->type() == QEvent::LanguageChange)
        retranslate();
}

void CBaseCorrectionToolPane::apply()
{
    m_host->applyCurrentCorrection();
}

void CBaseCorrectionToolPane::reset()
{
    m_host->makeAction(m_name, UserAction::CorrectionReset, {});
    emit onCreateUndoCommand("Reset tool");
}

QPushButton *CBaseCorrectionToolPane::createButton(const char *name)
{
    auto *button = new QPushButton;
    button->setObjectName(name);
    button->setFixedHeight(32);
    button->setMinimumWidth(kButtonWidth);
    button->setFocusPolicy(Qt::NoFocus);
    return button;
}

#include "basecorrectiontoolpane.h"

#include "correctionmodulehostinterface.h"
#include "editor/undocontroller.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QPushButton>
#include <QSvgWidget>

namespace {

constexpr int kButtonWidth = 130;
constexpr int kWidthForAll = 820;

} // namespace

CBaseCorrectionToolPane::CBaseCorrectionToolPane(QWidget *parent, ICorrectionModuleHost *host,
                                                 const QString &moduleId)
    : QFrame(parent),
      m_host(host),
      m_name(moduleId),
      m_icon(new QSvgWidget),
      m_controls(new QHBoxLayout),
      m_buttonRow(new QHBoxLayout),
      m_apply(addButton("applyButton")),
      m_reset(addButton("resetButton"))
{
    m_icon->setObjectName("correctionIcon");
    m_icon->setFixedSize(24, 24);
    auto *line = new QFrame;
    line->setObjectName("verticalLine");
    line->setFrameStyle(VLine | Sunken);
    auto *head = new QWidget;
    hideWhenNarrow(head); // the panel shows the open tool, too
    auto *headRow = new QHBoxLayout(head);
    headRow->setSpacing(13);
    headRow->setContentsMargins(0, 0, 17, 0);
    headRow->addWidget(m_icon);
    headRow->addWidget(line);

    m_controls->setSpacing(0);
    m_buttonRow->setSpacing(9);
    auto *row = new QHBoxLayout(this);
    row->setSpacing(0);
    row->setContentsMargins(3, 0, 18, 0);
    row->addWidget(head);
    row->addLayout(m_controls);
    row->addStretch(1); // takes all the room that is left
    row->addLayout(m_buttonRow);

    connect(m_reset, &QPushButton::clicked, this, &CBaseCorrectionToolPane::reset);
    connect(m_apply, &QPushButton::clicked, this, &CBaseCorrectionToolPane::apply);
    CUndoController &undo = CUndoController::instance();
    connect(this, &CBaseCorrectionToolPane::onCreateUndoCommand, &undo,
            &CUndoController::createUndoCommand);
    connect(this, &CBaseCorrectionToolPane::onPushUndoCommand, &undo,
            &CUndoController::pushUndoCommand);
    CBaseCorrectionToolPane::retranslate();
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

void CBaseCorrectionToolPane::setIcon(const QString &resource)
{
    m_icon->load(resource);
}

void CBaseCorrectionToolPane::addBeforeButtons(QWidget *widget)
{
    m_buttonRow->insertWidget(0, widget);
}

QPushButton *CBaseCorrectionToolPane::addButton(const char *name)
{
    auto *button = new QPushButton;
    button->setObjectName(name);
    button->setFixedHeight(32);
    button->setMinimumWidth(kButtonWidth);
    button->setFocusPolicy(Qt::NoFocus);
    addBeforeButtons(button);
    m_buttons.append(button);
    return button;
}

void CBaseCorrectionToolPane::resizeEvent(QResizeEvent *event)
{
    QFrame::resizeEvent(event);
    const bool isNarrow = width() <= kWidthForAll;
    for (QWidget *widget : std::as_const(m_hiddenWhenNarrow))
        widget->setVisible(!isNarrow);
    for (QPushButton *button : std::as_const(m_buttons))
        button->setMinimumWidth(isNarrow ? 0 : kButtonWidth);
}

void CBaseCorrectionToolPane::retranslate()
{
    m_reset->setText(tr("Reset"));
    m_apply->setText(tr("Apply"));
}

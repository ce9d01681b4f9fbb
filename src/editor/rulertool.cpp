#include "rulertool.h"

#include "kit/drawing.h"

#include <QActionGroup>
#include <QCursor>
#include <QGraphicsSceneMouseEvent>

namespace {

constexpr qsizetype kMostGuides = 100;

} // namespace

CRulerTool::CRulerTool(QObject *parent, QAction *showGuidesAction, QAction *clearGuidesAction,
                       QAction *rulerAction)
    : QObject(parent),
      m_showGuidesAction(showGuidesAction),
      m_clearGuidesAction(clearGuidesAction),
      m_rulerAction(rulerAction)
{
    setFlag(ItemHasNoContents);
    setZValue(499);

    auto *orientation = new QActionGroup(this); // one of the two is always checked
    for (QAction *action : {&m_vertical, &m_horizontal}) {
        action->setCheckable(true);
        orientation->addAction(action);
    }
    m_vertical.setChecked(true);
    connect(&m_vertical, &QAction::toggled, this, &CRulerTool::onOrientationToggled);
    connect(&m_horizontal, &QAction::toggled, this, &CRulerTool::onOrientationToggled);
    connect(m_rulerAction, &QAction::toggled, this, &CRulerTool::updateEditMode);
    connect(m_clearGuidesAction, &QAction::triggered, this, &CRulerTool::clearGuides);
    m_showGuidesAction->setChecked(true);
    showGuides(true);
    connect(m_showGuidesAction, &QAction::toggled, this, &CRulerTool::showGuides);
    updateEditMode();
}

void CRulerTool::setSceneRect(const QRectF &rect)
{
    setRect(rect);
    for (CRulerItem *guide : std::as_const(m_guides))
        guide->setFrameSize(rect.size());
}

void CRulerTool::setSplitView(bool splitView)
{
    m_splitView = splitView;
    updateEditMode();
}

void CRulerTool::updateEditMode()
{
    const bool on = m_rulerAction->isChecked() && !m_splitView;
    // Off, frame and guides must not keep the mouse from the tools below.
    setAcceptedMouseButtons(on ? Qt::LeftButton : Qt::NoButton);
    for (CRulerItem *guide : std::as_const(m_guides))
        guide->setInteractive(on);
    m_vertical.setEnabled(on);
    m_horizontal.setEnabled(on);
    if (!on)
        emit editModeToggled(false);
    updateActionsState();
}

void CRulerTool::onOrientationToggled(bool on)
{
    m_showGuidesAction->setChecked(true);
    if (on)
        emit editModeToggled(true);
}

void CRulerTool::showGuides(bool visible)
{
    for (CRulerItem *guide : std::as_const(m_guides))
        guide->setVisible(visible);
    retranslate();
    emit visibilityToggled(visible);
    if (!visible)
        m_apply.trigger();
}

void CRulerTool::retranslate()
{
    m_vertical.setToolTip(tr("Create vertical guide"));
    m_horizontal.setToolTip(tr("Create horizontal guide"));
    m_showGuidesAction->setText(m_showGuidesAction->isChecked() ? tr("Hide guides")
                                                                : tr("Show guides"));
    m_showGuidesAction->setToolTip(m_showGuidesAction->text());
}

void CRulerTool::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    if (m_guides.size() < kMostGuides)
        addGuide(event->pos());
}

void CRulerTool::addGuide(QPointF position)
{
    m_showGuidesAction->setChecked(true);
    const auto orientation = m_vertical.isChecked() ? CRulerItem::Vertical : CRulerItem::Horizontal;
    auto *guide = new CRulerItem(orientation, position, this);
    guide->setFrameSize(rect().size());
    connect(guide, &CRulerItem::removeRequested, this, &CRulerTool::removeGuide);
    m_guides.append(guide);
    guide->setFocus(Qt::OtherFocusReason);
    updateActionsState();
}

void CRulerTool::removeGuide(CRulerItem *guide)
{
    const qsizetype index = m_guides.indexOf(guide);
    if (index < 0)
        return;
    m_guides.removeAt(index);
    guide->hide();
    guide->deleteLater(); // it is still handling the click or key that removes it
    if (!m_guides.isEmpty())
        m_guides[std::min(index, m_guides.size() - 1)]->setFocus(Qt::OtherFocusReason);
    updateActionsState();
}

void CRulerTool::clearGuides()
{
    for (CRulerItem *guide : std::exchange(m_guides, {})) {
        guide->hide();
        guide->deleteLater();
    }
    updateActionsState();
}

void CRulerTool::repaintGuides()
{
    for (CRulerItem *guide : std::as_const(m_guides))
        guide->update();
}

void CRulerTool::updateActionsState()
{
    setCursor(m_rulerAction->isChecked() ? QCursor(toolCursorPixmap(ArrowSquare))
                                         : QCursor(Qt::ArrowCursor));
    m_showGuidesAction->setEnabled(!m_guides.isEmpty() && !m_splitView);
    m_clearGuidesAction->setEnabled(!m_guides.isEmpty());
    m_rulerAction->setEnabled(!m_splitView);
}

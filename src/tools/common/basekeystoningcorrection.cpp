#include "basekeystoningcorrection.h"

#include "corrections/correctionmodulehostinterface.h"
#include "corrections/customundocommands.h"
#include "edge.h"
#include "editor/undocontroller.h"
#include "processing/iprocessengine.h"

#include <QGraphicsItemGroup>

#include <algorithm>

void CBaseKeystoningCorrection::doInitialize()
{
    qRegisterMetaType<QList<QPointF>>(); // to read them from saved states
    connect(host()->processEngine(), &IProcessEngine::transformOutParamsChanged, this,
            &CBaseKeystoningCorrection::transformOutParamsChanged);
}

CCorrectionItems *
CBaseKeystoningCorrection::createCorrectionItems(const CCorrectionItems::Layout &layout,
                                                 const QString &prefix)
{
    auto *items = new CCorrectionItems(layout, prefix, *host()->processEngine(),
                                       host()->sceneItemGroup(identifier()));
    for (CEdge *edge : items->edges())
        edge->setColor(loadEdgePenColor());
    connect(items, &CCorrectionItems::moved, this,
            [this](QGraphicsObject *item, Qt::KeyboardModifiers modifiers) {
                onNodeOrEdgePosChanged(item, modifiers & Qt::ControlModifier);
            });
    return items;
}

void CBaseKeystoningCorrection::restoreState(const QByteArray &state)
{
    const bool wasEnabled = isModuleEnabled();
    CBaseCorrectionModule::restoreState(state);
    if (!wasEnabled || isModuleEnabled())
        return;
    // Opening the tool had switched the correction on.
    storeModuleEnabled(true);
    setModuleEnabled(false, false);
}

CBaseCorrectionToolPane *CBaseKeystoningCorrection::createToolPaneWidget(QWidget *parent)
{
    LineToolPane *pane = newToolPane(parent);
    if (!pane)
        return nullptr;
    m_toolPane = pane;
    connect(pane, &LineToolPane::preview, this, &CBaseKeystoningCorrection::onPreviewClicked);
    connect(pane, &LineToolPane::onColorChanged, this, &CBaseKeystoningCorrection::setToolColor);
    updateToolIcon();
    return pane;
}

void CBaseKeystoningCorrection::updateToolIcon()
{
    if (!m_toolPane)
        return;
    m_toolPane->setLineColor(loadEdgePenColor());
    m_toolPane->setPreviewButtonEnabled(m_previewEnabled);
    updateToolPane(*m_toolPane);
}

void CBaseKeystoningCorrection::setPreviewButtonEnabled(bool enabled)
{
    m_previewEnabled = enabled;
    if (m_toolPane)
        m_toolPane->setPreviewButtonEnabled(enabled);
}

void CBaseKeystoningCorrection::setToolColor(const QColor &color)
{
    saveEdgePenColor(color);
}

bool CBaseKeystoningCorrection::isAnyKeystoningEnabled() const
{
    const QList<CBaseCorrectionModule *> modules = host()->modules();
    return std::any_of(modules.begin(), modules.end(), [](const CBaseCorrectionModule *module) {
        return module->isModuleEnabled() && qobject_cast<const CBaseKeystoningCorrection *>(module);
    });
}

ImageOrientation CBaseKeystoningCorrection::orientation() const
{
    return host()->processEngine()->currentImageOrientation();
}

void CBaseKeystoningCorrection::setToolVisible(bool visible)
{
    if (QGraphicsItemGroup *items = host()->sceneItemGroup(identifier()))
        items->setVisible(visible);
}

void CBaseKeystoningCorrection::pushMoveCommand(const QGraphicsObject *item)
{
    const QString what = qobject_cast<const CEdge *>(item) ? "edge" : "point";
    CUndoController::instance().pushUndoCommand(
        new CGraphicsItemPosChangedByKeyEventCustomUndoCommand(
            QString("%1 correction scene %2 moved").arg(identifier(), what), item));
}

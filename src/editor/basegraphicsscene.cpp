#include "basegraphicsscene.h"

#include "graphicspixmapitem.h"
#include "loupegraphicsitem.h"
#include "loupetarget.h"
#include "processing/iprocessengine.h"
#include "utils/log.h"

#include <QEvent>
#include <QGraphicsItemGroup>
#include <QGraphicsSceneMouseEvent>

CBaseGraphicsScene::CBaseGraphicsScene(bool initial, IProcessEngine *engine, QObject *parent)
    : ISceneInterface(parent),
      m_initial(initial),
      m_engine(engine),
      m_selection(this),
      m_loRes(new CGraphicsPixmapItem),
      m_hiRes(new CGraphicsPixmapItem(m_loRes)),
      m_itemsGroup(new QGraphicsItemGroup),
      m_loupeLayer(new LoupeLayerGroup)
{
    setItemIndexMethod(NoIndex);
    m_loRes->setFlag(QGraphicsItem::ItemClipsChildrenToShape);
    addItem(m_loRes);
    m_itemsGroup->setZValue(2);
    m_itemsGroup->setHandlesChildEvents(false);
    addItem(m_itemsGroup);
    m_loupeLayer->setZValue(3);
    addItem(m_loupeLayer);
    connect(this, &QGraphicsScene::sceneRectChanged, this,
            [this](const QRectF &rect) { m_loupeLayer->setRect(rect); });
    if (CHECK("CBaseGraphicsScene::CBaseGraphicsScene", m_engine))
        connectEngine();
}

CBaseGraphicsScene::~CBaseGraphicsScene()
{
    closeLoupe(); // or its target would, once this object is gone
}

void CBaseGraphicsScene::connectEngine()
{
    using Scene = CBaseGraphicsScene;
    using Engine = IProcessEngine;
    if (m_initial) {
        connect(m_engine, &Engine::initialImageSizeChanged, this, &Scene::changeSceneSize);
        connect(m_engine, &Engine::loResInitialImageProcessed, this, &Scene::onLoResImageProcessed);
        connect(m_engine, &Engine::hiResInitialImageProcessed, this, &Scene::onHiResImageProcessed);
        return;
    }
    connect(m_engine, &Engine::resultImageSizeChanged, this, &Scene::changeSceneSize);
    connect(m_engine, &Engine::loResResultImageProcessed, this, &Scene::onLoResImageProcessed);
    connect(m_engine, &Engine::hiResResultImageProcessed, this, &Scene::onHiResImageProcessed);
    connect(m_engine, &Engine::loupeResultImageProcessed, this, &Scene::onLoupeImageProcessed);
}

bool CBaseGraphicsScene::isSceneEmpty() const
{
    return m_loRes->isEmpty() && m_hiRes->isEmpty() && !m_loupe;
}

void CBaseGraphicsScene::resetForNewImage()
{
    closeLoupe();
    m_loRes->clear();
    m_hiRes->clear();
    m_selection.reset();
    clearFocus();
    m_sceneSize = {};
    setSceneRect(0, 0, 0, 0);
    update();
}

void CBaseGraphicsScene::changeSceneSize(QSize size)
{
    m_hiRes->clear();
    if (m_loupe)
        m_loupe->clearPixmap();
    if (size == m_sceneSize)
        return;
    m_sceneSize = size;
    // The scene itself takes the size together with the first picture that has it.
    emit sceneSizeChanged(size);
}

void CBaseGraphicsScene::onLoResImageProcessed(const CProcessedImagePixmap &image)
{
    if (image.pixmap.isNull()) {
        m_loRes->clear();
        return;
    }
    m_loRes->show(image.pixmap, image.pictureSize);
    if (!m_initial)
        m_hiRes->clear(); // it shows older corrections
    setSceneRect(QRect({0, 0}, m_sceneSize));
    requestLoupeImage();
    emit loResUpdated();
}

void CBaseGraphicsScene::onHiResImageProcessed(const CProcessedImagePixmap &image, QRect rect,
                                               bool isWholeArea)
{
    if (image.pixmap.isNull()) {
        m_hiRes->clear();
        return;
    }
    if (image.pictureSize != m_sceneSize)
        return; // rendered before the last change of the size
    m_hiRes->setPos(rect.topLeft());
    m_hiRes->show(image.pixmap, rect.size());
    if (isWholeArea) {
        m_loRes->setDisplaySize(m_sceneSize);
        setSceneRect(QRect({0, 0}, m_sceneSize));
    }
}

void CBaseGraphicsScene::attachLoupe(const CLoupeTarget *target, bool needShowToolTip)
{
    if (!m_loupeAllowed || !target || m_initial)
        return;
    if (!m_loupe) {
        m_loupe = new CLoupeGraphicsItem(m_loRes, m_loupeLayer);
        m_loupe->setZoomFactor(m_loupeZoom);
        connect(m_loupe, &CLoupeGraphicsItem::scenePositionHasChanged, this,
                &CBaseGraphicsScene::requestLoupeImage);
    }
    if (!m_loupe->trackNode(target))
        return;
    connect(target, &QObject::destroyed, m_loupe, [this] { closeLoupe(); });
    m_loupe->setToolTipVisible(needShowToolTip);
    emit loupeAttached();
}

void CBaseGraphicsScene::detachLoupe(const CLoupeTarget *target)
{
    if (target && m_loupe && m_loupe->trackedNode() == target)
        closeLoupe();
}

bool CBaseGraphicsScene::closeLoupe(QPointF *scenePosition)
{
    if (!m_loupe)
        return false;
    if (scenePosition)
        *scenePosition = m_loupe->scenePos();
    delete std::exchange(m_loupe, nullptr);
    return true;
}

void CBaseGraphicsScene::allowLoupe(bool allow)
{
    if (m_initial || allow == m_loupeAllowed)
        return;
    m_loupeAllowed = allow;
    if (!allow) {
        closeLoupe();
        return;
    }
    const auto *target = dynamic_cast<const CLoupeTarget *>(focusItem());
    if (target && target->isInteracting())
        attachLoupe(target, true);
}

void CBaseGraphicsScene::setLoupeZoomFactor(double zoom)
{
    if (zoom <= 0 || qFuzzyCompare(zoom, m_loupeZoom))
        return;
    m_loupeZoom = zoom;
    if (m_loupe) {
        m_loupe->setZoomFactor(zoom);
        requestLoupeImage();
    }
    emit loupeZoomFactorChanged(CLoupeGraphicsItem::scaleMultiplier());
}

void CBaseGraphicsScene::setToolTipVisible(bool visible)
{
    if (m_loupe)
        m_loupe->setToolTipVisible(visible);
}

void CBaseGraphicsScene::requestLoupeImage()
{
    if (!m_loupe || !m_engine)
        return;
    const double diameter = CLoupeGraphicsItem::diameter();
    const double side = std::max(diameter / m_loupe->magnification(), diameter);
    QRectF area(0, 0, side, side);
    area.moveCenter(m_loupe->scenePos());
    m_engine->processLoupeRect(area, true);
}

void CBaseGraphicsScene::onLoupeImageProcessed(const QPixmap &pixmap, QRectF rect)
{
    if (!m_loupe)
        return;
    const QPointF away = rect.center() - m_loupe->scenePos();
    if (pixmap.isNull() || away.manhattanLength() > 1e-3)
        m_loupe->clearPixmap(); // it has moved on since the request
    else
        m_loupe->setLoupePixmap(pixmap, rect.topLeft() - rect.toRect().topLeft());
}

bool CBaseGraphicsScene::event(QEvent *event)
{
    if (event->type() == QEvent::Enter)
        emit hovered(true);
    else if (event->type() == QEvent::Leave || event->type() == QEvent::GraphicsSceneLeave)
        emit hovered(false);
    return ISceneInterface::event(event);
}

void CBaseGraphicsScene::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    if (m_selection.press(event))
        return;
    ISceneInterface::mousePressEvent(event);
    emit sceneMousePressEvent(event);
}

void CBaseGraphicsScene::mouseMoveEvent(QGraphicsSceneMouseEvent *event)
{
    if (m_selection.move(event))
        return;
    ISceneInterface::mouseMoveEvent(event);
    if (event->buttons() != Qt::NoButton)
        emit sceneMouseMoveEventWithButtonsPressed(event);
}

void CBaseGraphicsScene::mouseReleaseEvent(QGraphicsSceneMouseEvent *event)
{
    if (m_selection.release(event))
        return;
    ISceneInterface::mouseReleaseEvent(event);
    emit sceneMouseReleaseEvent(event);
}

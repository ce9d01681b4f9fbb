#pragma once

#include "latticechange.h"

#include <QGraphicsObject>

class CEdge;

/// The lines that the user draws on the picture to straighten it with the warp tool.
class KeystoningOverlay : public QGraphicsObject
{
    Q_OBJECT

public:
    enum { Type = UserType + 9 };
    enum Mode {
        Horizon = 0,
        ForceParallel = 1,
        EightPoints = 2,
    };
    Q_ENUM(Mode)

    /// `picture` is called whenever lines have to be placed on it.
    KeystoningOverlay(std::function<Warp::Picture()> picture, QGraphicsItem *parent);

    Mode mode() const { return m_mode; }
    /// Another mode starts without lines.
    void setMode(Mode mode);
    /// In pixels of the stored picture, also beside it.
    const QList<QLineF> &segments() const { return m_stored; }
    void setSegments(const QList<QLineF> &segments);
    bool isComplete() const { return m_stored.size() == neededSegments(); }
    /// Call it when the corrections have changed.
    void followPicture();
    void setColor(const QColor &color);

    int type() const override { return Type; }
    QRectF boundingRect() const override { return m_area; }
    void paint(QPainter *, const QStyleOptionGraphicsItem *, QWidget *) override {}

signals:
    void segmentsChangedByUser();

protected:
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;

private:
    qsizetype neededSegments() const;
    CEdge *createSegment(const QLineF &line);
    void removeSegments();
    void dropEmptySegment();
    void onMoved();

    const std::function<Warp::Picture()> m_picture;
    QRectF m_area; // kept here, as an empty scene measures itself by its items
    Mode m_mode = Horizon;
    QColor m_color = Qt::blue;
    QList<CEdge *> m_segments;
    QList<QLineF> m_stored;
};

#pragma once

#include <QCache>
#include <QPersistentModelIndex>
#include <QPixmap>
#include <QStyledItemDelegate>

/// Draws the cells of the thumbnails view: the picture, its name below, and a frame around both
/// when they are selected. The name is edited in its place.
class ThumbnailsDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    explicit ThumbnailsDelegate(QObject *parent);

    void setItemSize(QSize size) { m_itemSize = size; }
    /// Where the name is, in a cell.
    static QRect captionRect(const QRect &cell);

    void paint(QPainter *painter, const QStyleOptionViewItem &option,
               const QModelIndex &index) const override;
    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override;

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override;
    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const override;
    void destroyEditor(QWidget *editor, const QModelIndex &index) const override;

private:
    void paintThumbnail(QPainter &painter, const QRect &area, const QModelIndex &index) const;
    void paintCaption(QPainter &painter, const QStyleOptionViewItem &option,
                      const QModelIndex &index) const;
    QPixmap scaled(const QPixmap &thumbnail, QSize size) const;

    QSize m_itemSize;
    const QIcon m_brokenIcon;
    mutable QPersistentModelIndex m_edited;   // its caption is hidden
    mutable QCache<qint64, QPixmap> m_scaled; // by the thumbnails' cache keys; cost in pixels
};

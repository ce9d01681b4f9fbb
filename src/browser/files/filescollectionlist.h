#pragma once

#include "fileitem.h"
#include "filesscanner.h"

#include <QObject>

#include <memory>

/// The pictures of one view, in the order in which they were found.
///
/// Scanners bring files on their threads. They wait aside until `approvePending` makes rows of
/// them; all else belongs to the thread of the interface.
class CFilesCollectionList : public QObject, public IFileItemReceiverInterface
{
    Q_OBJECT

public:
    CFilesCollectionList();
    ~CFilesCollectionList() override;

    void receiveFile(const QFileInfo &file) override;

    qsizetype size() const;
    /// Null for a row that isn't there.
    CFileItemPtr at(qsizetype row) const;
    /// -1 when the item has no row.
    qsizetype indexOf(const CFileItem *item) const;
    CFileItemPtr itemByKey(const QString &key) const;
    CFileItemPtr itemBySourcePath(const QFileInfo &file) const;

signals:
    void beginInsertItems(qsizetype first, qsizetype last);
    void endInsertItems();
    void beginRemoveItems(qsizetype first, qsizetype last, bool eraseFromDiskCache);
    void endRemoveItems();
    void beginUpdateItem(qsizetype row);
    void endUpdateItem(qsizetype row);
    void itemAttributeChanged(qsizetype row, FileItemAttribute attribute);

private:
    struct Private;
    const std::unique_ptr<Private> d;
};

#pragma once

#include "fileitem.h"
#include "filesscanner.h"
#include "filestacks.h"

#include <QObject>

#include <functional>
#include <mutex>
#include <vector>

/// The pictures of one view, in the order in which they were found.
///
/// Scanners add files on their threads. These wait in a mailbox until `approvePending` makes rows
/// of them; everything else belongs to the interface's thread.
class CFilesCollectionList : public QObject, public IFileItemReceiverInterface
{
    Q_OBJECT

public:
    /// Pictures of other formats are skipped. If raw formats are accepted, raw pictures and their
    /// JPEG files form stacks.
    explicit CFilesCollectionList(const QList<Juv::FileFormat> &acceptedFormats);

    bool acceptsName(const QFileInfo &file) const override;
    bool receiveFile(const QFileInfo &file, const std::stop_token &stopped) override;
    /// Adds, updates or removes items, in the order in which their files came. False when none
    /// waited.
    bool approvePending();

    qsizetype size() const { return m_items.size(); }
    /// Null for a row that isn't there.
    CFileItemPtr at(qsizetype row) const { return m_items.value(row); }
    /// -1 when the item has no row.
    qsizetype indexOf(const CFileItemPtr &item) const { return m_items.indexOf(item); }
    CFileItemPtr itemByKey(const QString &key) const { return m_itemsByKey.value(key); }
    CFileItemPtr itemBySourcePath(const QFileInfo &file) const;

    /// Removes nothing and returns false when a row isn't there.
    bool removeAt(qsizetype first, qsizetype count, bool eraseFromDiskCache = true);
    /// False when the file has no item.
    bool removeBySourcePath(const QFileInfo &file, bool eraseFromDiskCache = true);
    /// Stop the scanner first: what it still reads would be added afterwards.
    void clear();

    /// The item's file was renamed.
    void updateFilename(const CFileItemPtr &item, const QFileInfo &newFile);

signals:
    /// Files wait for `approvePending`.
    void filesReceived();

    void beginInsertItems(qsizetype first, qsizetype last);
    void endInsertItems();
    void beginRemoveItems(qsizetype first, qsizetype last, bool eraseFromDiskCache);
    void endRemoveItems();
    void beginUpdateItem(qsizetype row);
    void itemAttributeChanged(qsizetype row, FileItemAttribute attribute);

private:
    struct Received
    {
        QString pathKey;
        CFileItemPtr item; // null when there is no picture, or none any more
    };

    void post(const Received &received, const std::stop_token &stopped);
    void insert(const QList<CFileItemPtr> &items);
    void update(const CFileItemPtr &item, const CFileItem &fresh);
    void pair(const CFileItemPtr &item);
    /// Makes a change after which the item may belong to another stack.
    void changeItem(const CFileItemPtr &item, const std::function<void()> &change);
    void announce(const CFileItemPtr &item, FileItemAttribute attribute);

    const QList<Juv::FileFormat> m_acceptedFormats;

    std::mutex m_mutex;
    std::vector<Received> m_pending; // guarded by it

    QList<CFileItemPtr> m_items;
    QHash<QString, CFileItemPtr> m_itemsByKey;
    QHash<QString, CFileItemPtr> m_itemsByPath;
    FileStacks m_stacks;
};

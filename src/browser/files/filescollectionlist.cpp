#include "filescollectionlist.h"

#include "bridge/imageformats.h"
#include "fileitemreader.h"

CFilesCollectionList::CFilesCollectionList(const QList<Juv::FileFormat> &acceptedFormats)
    : m_acceptedFormats(acceptedFormats)
{
}

bool CFilesCollectionList::acceptsName(const QFileInfo &file) const
{
    return CeUtils::fileFormatOf(file, false, m_acceptedFormats) != Juv::FileFormat::kNone;
}

bool CFilesCollectionList::receiveFile(const QFileInfo &file, const std::stop_token &stopped)
{
    const QFileInfo current(file.filePath()); // the scanner's may be outdated
    const CFileItemPtr item = readFileItem(current, m_acceptedFormats);
    const QString pathKey = pathKeyOf(file);
    post({pathKey, item}, stopped);
    // If it was deleted meanwhile, its item may have been looked for too early.
    if (item && !QFileInfo::exists(file.filePath()))
        post({pathKey, {}}, stopped);
    return item != nullptr;
}

void CFilesCollectionList::post(const Received &received, const std::stop_token &stopped)
{
    {
        const std::lock_guard lock(m_mutex);
        if (stopped.stop_requested())
            return;
        m_pending.push_back(received);
        if (m_pending.size() > 1)
            return;
    }
    emit filesReceived();
}

bool CFilesCollectionList::approvePending()
{
    std::vector<Received> received;
    {
        const std::lock_guard lock(m_mutex);
        received.swap(m_pending);
    }
    QList<CFileItemPtr> added;
    for (const auto &[pathKey, item] : received) {
        const CFileItemPtr known = m_itemsByPath.value(pathKey);
        if (known) {
            insert(std::exchange(added, {})); // it may be one of them
            if (item)
                update(known, *item);
            else
                removeAt(indexOf(known), 1);
        } else if (item) {
            m_itemsByPath.insert(pathKey, item);
            m_itemsByKey.insert(item->key(), item);
            added << item;
        }
    }
    insert(added);
    return !received.empty();
}

void CFilesCollectionList::insert(const QList<CFileItemPtr> &items)
{
    if (items.isEmpty())
        return;
    emit beginInsertItems(size(), size() + items.size() - 1);
    m_items << items;
    emit endInsertItems();
    for (const CFileItemPtr &item : items) {
        m_stacks.add(item);
        pair(item);
    }
}

void CFilesCollectionList::update(const CFileItemPtr &item, const CFileItem &fresh)
{
    emit beginUpdateItem(indexOf(item));
    changeItem(item, [&] { item->takeContent(fresh); });
    announce(item, faContentChanged);
}

void CFilesCollectionList::updateFilename(const CFileItemPtr &item, const QFileInfo &newFile)
{
    changeItem(item, [&] {
        m_itemsByPath.remove(item->pathKey());
        item->updateFileInfo(newFile);
        m_itemsByPath.insert(item->pathKey(), item);
    });
    announce(item, faSourcePath);
}

void CFilesCollectionList::changeItem(const CFileItemPtr &item, const std::function<void()> &change)
{
    const CFileItemPtr former = m_stacks.remove(item);
    change();
    m_stacks.add(item);
    pair(item);
    if (former && former != item->buddy()) {
        announce(former, faBuddy);
        pair(former);
    }
}

void CFilesCollectionList::pair(const CFileItemPtr &item)
{
    for (const CFileItemPtr &changed : m_stacks.pair(item))
        announce(changed, faBuddy);
}

void CFilesCollectionList::announce(const CFileItemPtr &item, FileItemAttribute attribute)
{
    emit itemAttributeChanged(indexOf(item), attribute);
}

CFileItemPtr CFilesCollectionList::itemBySourcePath(const QFileInfo &file) const
{
    return m_itemsByPath.value(pathKeyOf(file));
}

bool CFilesCollectionList::removeAt(qsizetype first, qsizetype count, bool eraseFromDiskCache)
{
    if (first < 0 || count < 1 || first + count > size())
        return false;
    emit beginRemoveItems(first, first + count - 1, eraseFromDiskCache);
    const QList<CFileItemPtr> removed = m_items.mid(first, count);
    m_items.remove(first, count);
    QList<CFileItemPtr> parted;
    for (const CFileItemPtr &item : removed) {
        m_itemsByKey.remove(item->key());
        m_itemsByPath.remove(item->pathKey());
        if (const CFileItemPtr buddy = m_stacks.remove(item))
            parted << buddy;
    }
    emit endRemoveItems();
    for (const CFileItemPtr &item : parted) {
        if (m_itemsByKey.contains(item->key())) {
            announce(item, faBuddy);
            pair(item);
        }
    }
    return true;
}

bool CFilesCollectionList::removeBySourcePath(const QFileInfo &file, bool eraseFromDiskCache)
{
    const QString pathKey = pathKeyOf(file);
    bool isPending = false;
    {
        const std::lock_guard lock(m_mutex);
        isPending = std::erase_if(m_pending, [&](const Received &received) {
                        return received.pathKey == pathKey && received.item;
                    }) > 0;
    }
    const CFileItemPtr item = m_itemsByPath.value(pathKey);
    return item ? removeAt(indexOf(item), 1, eraseFromDiskCache) : isPending;
}

void CFilesCollectionList::clear()
{
    {
        const std::lock_guard lock(m_mutex);
        m_pending.clear();
    }
    m_items.clear();
    m_itemsByKey.clear();
    m_itemsByPath.clear();
    m_stacks.clear();
}

#pragma once

#include "fileitem.h"

#include <QMultiHash>

/// Pairs raw pictures with the JPEG files that the camera made with them: files of one folder with
/// the same name but for the suffix.
class FileStacks
{
public:
    void add(const CFileItemPtr &item);
    /// Call it while the item still has the name it was added with. Returns its buddy, which is
    /// free now, or null.
    CFileItemPtr remove(const CFileItemPtr &item);
    void clear() { m_items.clear(); }

    /// Gives the item its best partner. Another item's partner is only taken when it fits better
    /// here. Returns all items whose buddy has changed.
    QList<CFileItemPtr> pair(const CFileItemPtr &item);

private:
    QMultiHash<QString, CFileItemPtr> m_items; // by folder and name, without regard to case
};

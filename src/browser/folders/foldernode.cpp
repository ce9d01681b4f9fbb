#include "foldernode.h"

#include <QCoreApplication>

#include <algorithm>

QString FolderNode::path() const
{
    return parent ? parent->path() + name : name;
}

QString FolderNode::displayName() const
{
    if (!label.isEmpty())
        return label;
    const QString folder = name.section('/', -1, -1, QString::SectionSkipEmpty);
    // Translated each time, as the language may change.
    return folder.isEmpty() ? QCoreApplication::translate("CustomFileSystemModel", "File system")
                            : folder;
}

int FolderNode::row() const
{
    if (!parent)
        return 0;
    const auto found = std::find_if(parent->children.begin(), parent->children.end(),
                                    [this](const Ptr &node) { return node.get() == this; });
    return int(found - parent->children.begin());
}

FolderNode::Ptr FolderNode::child(const QString &childName) const
{
    const auto found = std::find_if(children.begin(), children.end(),
                                    [&](const Ptr &node) { return node->name == childName; });
    return found == children.end() ? nullptr : *found;
}

void FolderNode::sortChildren(Qt::SortOrder order)
{
    std::stable_sort(children.begin(), children.end(), [order](const Ptr &a, const Ptr &b) {
        const int difference = a->name.compare(b->name, Qt::CaseInsensitive);
        return order == Qt::AscendingOrder ? difference < 0 : difference > 0;
    });
    for (const Ptr &node : children)
        node->sortChildren(order);
}

#include "filestacks.h"

namespace {

QString stackName(const CFileItem &item)
{
    return item.fileInfo().absolutePath() + '/' + item.fileInfo().completeBaseName().toCaseFolded();
}

bool canStack(const CFileItem &item)
{
    return item.isRaw() || item.format() == Juv::FileFormat::kJpeg;
}

/// How much two files have in common. Of several raw pictures, DNG and our own come first.
int resemblance(const CFileItem &a, const CFileItem &b)
{
    using Juv::FileFormat;
    const FileFormat raw = a.isRaw() ? a.format() : b.format();
    int rank = raw == FileFormat::kJuv || raw == FileFormat::kDng || raw == FileFormat::kDngLinear;
    for (int number = faCompleteBaseName; number <= faSourcePath; ++number) {
        const QVariant value = a.attribute(FileItemAttribute(number));
        rank += value.isValid() && value == b.attribute(FileItemAttribute(number));
    }
    return rank;
}

} // namespace

void FileStacks::add(const CFileItemPtr &item)
{
    if (canStack(*item))
        m_items.insert(stackName(*item), item);
}

CFileItemPtr FileStacks::remove(const CFileItemPtr &item)
{
    m_items.remove(stackName(*item), item);
    const CFileItemPtr buddy = item->buddy();
    item->setBuddy({});
    if (buddy)
        buddy->setBuddy({});
    return buddy;
}

QList<CFileItemPtr> FileStacks::pair(const CFileItemPtr &item)
{
    if (!canStack(*item))
        return {};
    CFileItemPtr best;
    int bestRank = -1;
    for (const CFileItemPtr &other : m_items.values(stackName(*item))) {
        if (other->isRaw() == item->isRaw())
            continue;
        const int rank = resemblance(*item, *other);
        const CFileItemPtr rival = other->buddy();
        const bool isFree = !rival || rival == item || resemblance(*other, *rival) < rank;
        if (isFree && rank > bestRank) {
            best = other;
            bestRank = rank;
        }
    }
    if (best == item->buddy())
        return {};

    QList<CFileItemPtr> changed{item};
    for (const CFileItemPtr &parted : {item->buddy(), best ? best->buddy() : nullptr}) {
        if (parted) {
            parted->setBuddy({});
            changed << parted;
        }
    }
    item->setBuddy(best);
    if (best) {
        best->setBuddy(item);
        changed << best;
    }
    return changed;
}

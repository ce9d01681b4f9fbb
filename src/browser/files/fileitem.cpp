#include "fileitem.h"

#include "bridge/imageformats.h"

#include <QDir>

#include <algorithm>
#include <atomic>

namespace {

// An address could be reused for another item, which would then get a late thumbnail.
QString nextKey()
{
    static std::atomic<quint64> s_last = 0;
    return QString::number(++s_last);
}

} // namespace

QString pathKeyOf(const QFileInfo &file)
{
    return QDir::cleanPath(file.absoluteFilePath());
}

CFileItem::CFileItem(const QFileInfo &file, Juv::FileFormat format)
    : m_key(nextKey()), m_format(format)
{
    updateFileInfo(file);
}

bool CFileItem::isRaw() const
{
    return CeUtils::isRawFileFormat(m_format);
}

void CFileItem::setAttribute(FileItemAttribute number, const QVariant &value)
{
    m_attributes[number] = value;
}

void CFileItem::updateFileInfo(const QFileInfo &file)
{
    m_file = file;
    m_pathKey = pathKeyOf(file);
    setAttribute(faCompleteBaseName, file.completeBaseName());
    setAttribute(faFileName, file.fileName());
    setAttribute(faSuffix, file.suffix());
    setAttribute(faSourcePath, file.absoluteFilePath());
}

void CFileItem::takeContent(const CFileItem &fresh)
{
    m_file = fresh.m_file;
    m_format = fresh.m_format;
    const QVariant previewFile = attribute(faPreviewFile);
    m_attributes = fresh.m_attributes;
    setAttribute(faPreviewFile, previewFile);
}

StackState CFileItem::stackState() const
{
    if (!buddy())
        return StackState::Single;
    return isRaw() ? StackState::Leader : StackState::Stacked;
}

QStringList CFileItem::stackKeys() const
{
    const CFileItemPtr other = buddy();
    return other ? QStringList{m_key, other->key()} : QStringList{m_key};
}

QList<PreviewFile> CFileItem::previewCandidates() const
{
    const PreviewFile own{m_file.absoluteFilePath(), m_format};
    const CFileItemPtr other = isRaw() ? buddy() : nullptr;
    return other ? other->previewCandidates() << own : QList<PreviewFile>{own};
}

PreviewFile CFileItem::existingPreviewFile() const
{
    const QList<PreviewFile> files = previewCandidates();
    const auto found = std::find_if(files.begin(), files.end(), [](const PreviewFile &file) {
        return QFileInfo::exists(file.path);
    });
    return found == files.end() ? PreviewFile{} : *found;
}

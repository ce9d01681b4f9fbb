#include "filedatamodel.h"

#include "browser/thumbnails/qimagediskcache.h"
#include "filetexts.h"
#include "platform/silentshares.h"
#include "utils/filehelpers.h"

#include <QDateTime>
#include <QDir>
#include <QMimeData>
#include <QUrl>

#include <algorithm>

using namespace JUV_NAMESPACE;

namespace {

QList<qlonglong> fileSizes(const CFileItem &item)
{
    QList<qlonglong> sizes{item.attribute(faFileSize).toLongLong()};
    if (const CFileItemPtr buddy = item.buddy())
        sizes << buddy->attribute(faFileSize).toLongLong();
    sizes.removeAll(0);
    return sizes;
}

} // namespace

CFileDataModel::CFileDataModel(QObject *parent, const QList<Juv::FileFormat> &acceptedFormats)
    : QAbstractListModel(parent), m_list(acceptedFormats), m_thumbnails(m_list), m_scanner(m_list)
{
    connect(&m_list, &CFilesCollectionList::filesReceived, this, [this] {
        if (!m_pause.isActive())
            takeReceivedFiles();
    });
    connect(&m_pause, &QTimer::timeout, this, &CFileDataModel::takeReceivedFiles);
    connect(&m_list, &CFilesCollectionList::beginInsertItems, this,
            [this](qsizetype first, qsizetype last) { beginInsertRows({}, first, last); });
    connect(&m_list, &CFilesCollectionList::endInsertItems, this, [this] { endInsertRows(); });
    connect(&m_list, &CFilesCollectionList::beginRemoveItems, this,
            &CFileDataModel::onBeginRemoveItems);
    connect(&m_list, &CFilesCollectionList::endRemoveItems, this,
            &CFileDataModel::onEndRemoveItems);
    connect(&m_list, &CFilesCollectionList::beginUpdateItem, this, [this](qsizetype row) {
        m_thumbnails.clearAndStopRequests(m_list.at(row)->stackKeys());
    });
    connect(&m_list, &CFilesCollectionList::itemAttributeChanged, this,
            &CFileDataModel::onItemAttributeChanged);

    connect(&m_scanner, &CFilesScanner::scanningStarted, this, &CFileDataModel::scanningWasStarted);
    connect(&m_scanner, &CFilesScanner::scanningFinished, this, [this] {
        takeReceivedFiles();
        emit scanningWasFinished();
    });

    connect(&m_thumbnails, &CThumbnailsManager::pixmapLoaded, this,
            [this](qsizetype row) { emitRowChanged(row, {Qt::DecorationRole}); });
    connect(&m_thumbnails, &CThumbnailsManager::fileIsOutOfDate, this,
            [this](const QFileInfo &file) { addEntry(QFileInfo(file.filePath())); });
    connect(&m_thumbnails, &CThumbnailsManager::processingPermissionsHasChanged, this,
            &CFileDataModel::thumbnailProcessingPermissionsHasChanged);
}

int CFileDataModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : m_list.size();
}

QVariant CFileDataModel::data(const QModelIndex &index, int role) const
{
    const CFileItemPtr item = m_list.at(index.row());
    if (!item)
        return {};
    const CFileItemPtr buddy = item->buddy();
    switch (role) {
    case Qt::DisplayRole:
    case Qt::EditRole:
        return item->attribute(faCompleteBaseName);
    case Qt::DecorationRole:
        return m_thumbnails.queryPixmap(*item).pixmap;
    case Qt::ToolTipRole:
        return m_thumbnails.getPixmapFromMemCache(item->key()).state == ThumbnailState::Unsupported
                   ? tr("Invalid file format")
                   : item->attribute(faFileName);
    case Qt::TextAlignmentRole:
        return int(Qt::AlignCenter);
    case SourcePathRole:
        return item->attribute(faSourcePath);
    case BuddyOrSourcePathRole:
        return (buddy ? buddy : item)->attribute(faSourcePath);
    case StackedSourcePathRole:
        return buddy ? item->attribute(faSourcePath) : QVariant();
    case PreviewFilePathRole:
        return item->existingPreviewFile().path;
    case FileFormatRole:
        return int(item->format());
    case FileTypeLabelRole:
        return fileTypeLabel(*item);
    case IsStackedRole:
        return item->stackState() != StackState::Single;
    case LastModifiedRole:
        return item->attribute(faLastModified);
    case FileItemRole:
        return QVariant::fromValue(item);
    case ThumbnailStateRole:
        return int(m_thumbnails.getPixmapFromMemCache(item->key()).state);
    case DateRole:
        return item->attribute(faDate);
    case ShootDateTextRole:
        return item->attribute(faShootDateTime).toDateTime().toString("dd MMM yyyy hh:mm:ss");
    case IsoRole:
        return item->attribute(faIsoLevel);
    case IsoTextRole:
        return isoText(item->attribute(faIsoLevel).toInt());
    case ExposureTimeRole:
        return item->attribute(faExposureTime);
    case ExposureTimeTextRole:
        return exposureTimeText(item->attribute(faExposureTime).toDouble());
    case ApertureRole:
        return item->attribute(faAperture);
    case ApertureTextRole:
        return apertureText(item->attribute(faAperture).toDouble());
    case FileSizesRole:
        return QVariant::fromValue(fileSizes(*item));
    case ItemKeyRole:
        return item->key();
    }
    return {};
}

bool CFileDataModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    const CFileItemPtr item = m_list.at(index.row());
    if (!item)
        return false;
    if (role == Qt::EditRole)
        return renameStack(item, value.toString());
    if (role == ThumbnailRequestRole && !value.toBool())
        m_thumbnails.clearAndStopRequests(item->stackKeys());
    return false;
}

bool CFileDataModel::removeRows(int row, int count, const QModelIndex &parent)
{
    return !parent.isValid() && m_list.removeAt(row, count, false);
}

Qt::ItemFlags CFileDataModel::flags(const QModelIndex &index) const
{
    const Qt::ItemFlags flags = QAbstractListModel::flags(index);
    return index.isValid() ? flags | Qt::ItemIsEditable | Qt::ItemIsDragEnabled : flags;
}

QStringList CFileDataModel::mimeTypes() const
{
    return {"text/uri-list"};
}

QMimeData *CFileDataModel::mimeData(const QModelIndexList &indexes) const
{
    QList<QUrl> urls;
    for (const QModelIndex &index : indexes)
        urls << QUrl::fromLocalFile(index.data(SourcePathRole).toString());
    auto *const data = new QMimeData;
    data->setUrls(urls);
    return data;
}

void CFileDataModel::takeReceivedFiles()
{
    if (m_list.approvePending())
        m_pause.start();
}

void CFileDataModel::addEntry(const QFileInfo &file, FilesScannerOptions options)
{
    if (file.isFile())
        m_scanner.addSource(std::make_unique<CFilesListSource>(QStringList(file.filePath())),
                            options);
}

bool CFileDataModel::hasEntry(const QFileInfo &file) const
{
    return m_list.itemBySourcePath(file) || m_scanner.isFileScheduled(file);
}

bool CFileDataModel::isUpToDate(const QFileInfo &file) const
{
    const CFileItemPtr item = m_list.itemBySourcePath(file);
    return item && item->attribute(faFileSize) == file.size() &&
           item->attribute(faLastModified) == file.lastModified();
}

bool CFileDataModel::removeEntryBySourcePath(const QFileInfo &file, bool eraseFromDiskCache)
{
    if (hasEntry(file))
        emit fileWillBeRemoved(file);
    m_scanner.forgetFile(file);
    return m_list.removeBySourcePath(file, eraseFromDiskCache);
}

qsizetype CFileDataModel::removeEntriesBySourcePath(const QFileInfoList &files,
                                                    bool eraseFromDiskCache)
{
    qsizetype removed = 0;
    QList<qsizetype> rows;
    for (const QFileInfo &file : files) {
        if (const CFileItemPtr item = m_list.itemBySourcePath(file)) {
            rows << m_list.indexOf(item);
            emit fileWillBeRemoved(file);
            m_scanner.forgetFile(file);
        } else {
            removed += removeEntryBySourcePath(file, eraseFromDiskCache);
        }
    }
    // From the last row to the first, so that those before stay valid. Neighbours are removed
    // together.
    std::sort(rows.begin(), rows.end(), std::greater());
    rows.erase(std::unique(rows.begin(), rows.end()), rows.end());
    for (auto row = rows.begin(); row != rows.end();) {
        const qsizetype last = *row;
        qsizetype first = last;
        while (++row != rows.end() && *row == first - 1)
            --first;
        if (m_list.removeAt(first, last - first + 1, eraseFromDiskCache))
            removed += last - first + 1;
    }
    return removed;
}

void CFileDataModel::onBeginRemoveItems(qsizetype first, qsizetype last, bool eraseFromDiskCache)
{
    beginRemoveRows({}, first, last);
    for (qsizetype row = first; row <= last; ++row) {
        const CFileItemPtr item = m_list.at(row);
        m_thumbnails.forgetItem(*item, eraseFromDiskCache);
        m_removed << item->fileInfo();
    }
}

void CFileDataModel::onEndRemoveItems()
{
    const QFileInfoList removed = std::exchange(m_removed, {});
    endRemoveRows();
    for (const QFileInfo &file : removed)
        emit fileWasRemoved(file);
}

bool CFileDataModel::clear()
{
    m_scanner.stop();
    m_pause.stop(); // so that the next folder's first pictures show at once
    if (m_list.size() == 0) {
        m_list.clear(); // received files may wait in it
        return false;
    }
    beginResetModel();
    m_list.clear();
    m_thumbnails.clearAndStopAllRequests(true, false);
    endResetModel();
    return true;
}

void CFileDataModel::onItemAttributeChanged(qsizetype row, FileItemAttribute attribute)
{
    const CFileItemPtr item = m_list.at(row);
    if (attribute == faBuddy || attribute == faContentChanged)
        m_thumbnails.invalidateItem(*item);
    emitRowChanged(row);
    if (const CFileItemPtr buddy = item->buddy())
        emitRowChanged(m_list.indexOf(buddy)); // its row shows the files of both
}

void CFileDataModel::emitRowChanged(qsizetype row, const QList<int> &roles)
{
    emit dataChanged(index(row), index(row), roles);
}

bool CFileDataModel::renameStack(const CFileItemPtr &item, const QString &typedName)
{
    struct Step
    {
        QFileInfo from;
        QFileInfo to;
    };
    const QString oldName = item->attribute(faCompleteBaseName).toString();
    const QString newName = typedName.trimmed();
    if (typedName == oldName || newName == oldName || !isNameInFolder(newName))
        return false;
    if (!mayTouch(item->fileInfo().filePath())) {
        emit renameRefused(tr("This file cannot currently be modified"));
        return false;
    }
    QList<Step> steps;
    for (const CFileItemPtr &member : {item, item->buddy()}) {
        if (!member)
            continue;
        const QFileInfo file = member->fileInfo();
        const Step step{file,
                        QFileInfo(file.absoluteDir().filePath(newName + '.' + file.suffix()))};
        if (step.to.exists()) {
            emit renameRefused(tr("A file with the same name already exists in this folder"));
            return false;
        }
        steps << step;
        // Its caption and rating may be in a file beside it, which is found by its name.
        const Step sidecar{QFileInfo(step.from.filePath() + ".xmp"),
                           QFileInfo(step.to.filePath() + ".xmp")};
        if (sidecar.from.exists() && !sidecar.to.exists())
            steps << sidecar;
    }
    for (qsizetype i = 0; i < steps.size(); ++i) {
        if (JUV_NAMESPACE::renameFile(steps[i].from.filePath(), steps[i].to.filePath()))
            continue;
        while (--i >= 0)
            JUV_NAMESPACE::renameFile(steps[i].to.filePath(), steps[i].from.filePath());
        emit renameRefused(tr("This file cannot currently be modified"));
        return false;
    }
    for (const Step &step : steps)
        updateEntryPath(step.from, step.to);
    return true;
}

CFileDataModel::EntryUpdate CFileDataModel::updateEntryPath(const QFileInfo &oldFile,
                                                            const QFileInfo &newFile)
{
    const QFileInfo file(newFile.filePath()); // `newFile` may remember that it didn't exist
    // A missing one may have been renamed again, which is reported next.
    const bool isPicture = m_list.acceptsName(file) || !file.exists();
    const bool isReplaced = m_list.itemBySourcePath(file) != nullptr;
    const CFileItemPtr item = m_list.itemBySourcePath(oldFile);
    const bool isFollowed = item && isPicture && !isReplaced;
    if (isFollowed) {
        m_list.updateFilename(item, file);
        if (DiskCache::CQImageDiskCache *const diskCache = m_thumbnails.diskCache())
            diskCache->rename(oldFile, file);
    }
    if (isPicture)
        emit fileWasRenamed(oldFile, file);
    if (isFollowed || !item)
        return item ? EntryUpdate::Followed : EntryUpdate::Unknown;
    removeEntryBySourcePath(oldFile);
    if (isReplaced)
        addEntry(file);
    return EntryUpdate::Removed;
}

void CFileDataModel::clearAndStopThumbnailRequests(const QFileInfoList &files)
{
    QStringList keys;
    for (const QFileInfo &file : files) {
        if (const CFileItemPtr item = m_list.itemBySourcePath(file))
            keys << item->key();
    }
    m_thumbnails.clearAndStopRequests(keys);
}

#include "recentitems.h"

#include "browser/watching/folderwatches.h"
#include "platform/silentshares.h"
#include "platform/volumes.h"
#include "utils/background.h"
#include "utils/log.h"
#include "utils/recentdocuments.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <algorithm>
#include <filesystem>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kMaximumItems = 10;
constexpr int kTextWidth = 305;         // pixels
constexpr char kVolumes[] = "/volumes"; // below the key of the items
constexpr char kStartedBefore[] = "RecentFilesSampleImagesFirstStartup";

QString withoutFinalSeparators(QString path)
{
    while (path.size() > 1 && path.endsWith('/'))
        path.chop(1);
    return path;
}

/// For lists that were stored without their disks. Desktops remove the folder of a disk with it.
QStringList disksOf(const QStringList &items)
{
    static const QRegularExpression s_disk("^(/run)?/media/[^/]+/[^/]+");
    QStringList disks;
    for (const QString &path : items)
        disks += s_disk.match(path).captured();
    disks.removeDuplicates();
    disks.removeIf([](const QString &disk) {
        return disk.isEmpty() || (isFolder(disk) && volumeOf(disk) != disk);
    });
    return disks;
}

bool isOnMissingVolume(const QString &path, const QStringList &volumes)
{
    return std::any_of(volumes.begin(), volumes.end(), [&](const QString &volume) {
        return isSameOrBelow(path, volume) && volumeOf(volume) != volume;
    });
}

struct MissingItems
{
    QStringList deleted;
    QStringList away;
};

MissingItems findMissing(const QStringList &items, const QStringList &volumes)
{
    MissingItems missing;
    for (const QString &path : items) {
        std::error_code error;
        const auto status = std::filesystem::status(QFile::encodeName(path).toStdString(), error);
        if (std::filesystem::exists(status))
            continue;
        // A disk may also fail to respond.
        const bool isDeleted = status.type() == std::filesystem::file_type::not_found &&
                               !isOnMissingVolume(path, volumes);
        (isDeleted ? missing.deleted : missing.away) += path;
    }
    return missing;
}

} // namespace

QString recentItemText(CRecentItems::Type type, int number, const QString &path,
                       const QFontMetrics &metrics, int width)
{
    const QString fileName = QFileInfo(path).fileName();
    const QString text =
        QString("%1.  %2").arg(QString::number(number), fileName.isEmpty() ? path : fileName);
    // The number stays, and of files the suffix, too.
    const bool isFile = type == CRecentItems::Files;
    const qsizetype split = isFile ? text.lastIndexOf('.') : text.indexOf('.');
    QString head = text.left(split);
    QString tail = text.mid(split);
    if (isFile) {
        tail = metrics.elidedText(tail, Qt::ElideMiddle, width);
        head = metrics.elidedText(head, Qt::ElideRight, width - metrics.horizontalAdvance(tail));
    } else {
        tail = metrics.elidedText(tail, Qt::ElideMiddle, width - metrics.horizontalAdvance(head));
    }
    return QString(head + tail).replace('&', "&&"); // else it marks a key
}

CRecentItems::CRecentItems(const QString &settingsKey, Type type, QWidget *parent)
    : QMenu(parent), m_settingsKey(settingsKey), m_type(type)
{
    connect(&m_saveTimer, &QTimer::timeout, this, &CRecentItems::saveItems);
    loadItems();
    rebuildMenu();
}

CRecentItems::~CRecentItems()
{
    saveItems();
    CSettings().setValue(kStartedBefore, QString());
}

void CRecentItems::loadItems()
{
    const CSettings settings;
    m_items = settings.value(m_settingsKey).toStringList();
    const QString volumes = m_settingsKey + kVolumes;
    m_volumes =
        settings.contains(volumes) ? settings.value(volumes).toStringList() : disksOf(m_items);
    if (!m_items.isEmpty() || m_type != Folders || settings.contains(kStartedBefore))
        return;
    const QString samples = CStorageLocation::getSamplePicturesLocation();
    if (CHECK("CRecentItems::loadItems", !samples.isEmpty()))
        m_items += QDir::cleanPath(samples);
}

void CRecentItems::saveItems()
{
    CSettings settings;
    if (m_items.isEmpty()) {
        settings.remove(m_settingsKey);
        return;
    }
    m_volumes.removeIf([this](const QString &volume) {
        return std::none_of(m_items.begin(), m_items.end(),
                            [&](const QString &path) { return isSameOrBelow(path, volume); });
    });
    settings.setValue(m_settingsKey, m_items);
    settings.setValue(m_settingsKey + kVolumes, m_volumes);
}

QString CRecentItems::latestItem() const
{
    const auto found = std::find_if_not(m_items.begin(), m_items.end(),
                                        [this](const QString &path) { return isAway(path); });
    return found == m_items.end() ? QString() : *found;
}

void CRecentItems::addItem(const QString &path)
{
    if (path.isEmpty())
        return;
    const QString added = withoutFinalSeparators(path);
    QStringList items = m_items;
    items.removeAll(added);
    items.prepend(added);
    m_hidden.removeAll(added);
    if (const QString volume = volumeOf(added); !volume.isEmpty() && !m_volumes.contains(volume))
        m_volumes += volume;
    setItems(items.mid(0, kMaximumItems));
    if (m_type == Files)
        addToRecentDocuments(added);
}

bool CRecentItems::removeItem(const QString &path)
{
    QStringList items = m_items;
    const bool isRemoved = items.removeAll(path) > 0;
    if (isRemoved)
        setItems(items);
    return isRemoved;
}

bool CRecentItems::renameItem(const QString &oldPath, const QString &newPath)
{
    if (!m_items.contains(oldPath) || oldPath == newPath)
        return false;
    QStringList items = m_items;
    items.removeAll(newPath); // the renamed one has replaced it
    items[items.indexOf(oldPath)] = newPath;
    setItems(items);
    return true;
}

void CRecentItems::removeMissingItems()
{
    if (std::exchange(m_isLooking, true))
        return;
    const auto look = [items = m_items, volumes = m_volumes] {
        return findMissing(items, volumes);
    };
    runInBackground(this, look, [this](const MissingItems &missing) {
        m_isLooking = false;
        if (std::exchange(m_hidden, missing.away) != missing.away)
            rebuildMenu();
        for (const QString &path : missing.deleted)
            removeItem(path);
    });
}

bool CRecentItems::isAway(const QString &path) const
{
    return isOnMissingVolume(path, m_volumes);
}

void CRecentItems::setItems(const QStringList &items)
{
    m_items = items;
    rebuildMenu();
    m_saveTimer.start();
}

void CRecentItems::rebuildMenu()
{
    // This may be called by one of the old actions.
    for (QAction *action : actions()) {
        removeAction(action);
        action->deleteLater();
    }
    int number = 0;
    for (const QString &path : std::as_const(m_items)) {
        if (m_hidden.contains(path))
            continue;
        QAction *const action =
            addAction(recentItemText(m_type, ++number, path, fontMetrics(), kTextWidth));
        action->setToolTip(path);
        connect(action, &QAction::triggered, this, [this, path] { emit openRecentItem(path); });
    }
    menuAction()->setEnabled(number > 0);
}

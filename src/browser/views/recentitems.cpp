#include "recentitems.h"

#include "utils/background.h"
#include "utils/log.h"
#include "utils/recentdocuments.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QFileInfo>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kMaximumItems = 10;
constexpr int kTextWidth = 305; // pixels
constexpr char kStartedBefore[] = "RecentFilesSampleImagesFirstStartup";

QString withoutFinalSeparators(QString path)
{
    while (path.size() > 1 && path.endsWith('/'))
        path.chop(1);
    return path;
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
    if (!m_items.isEmpty() || m_type != Folders || settings.contains(kStartedBefore))
        return;
    const QString samples = CStorageLocation::getSamplePicturesLocation();
    if (CHECK("CRecentItems::loadItems", !samples.isEmpty()))
        m_items += QDir::cleanPath(samples);
}

void CRecentItems::saveItems()
{
    CSettings settings;
    if (m_items.isEmpty())
        settings.remove(m_settingsKey);
    else
        settings.setValue(m_settingsKey, m_items);
}

void CRecentItems::addItem(const QString &path)
{
    if (path.isEmpty())
        return;
    const QString added = withoutFinalSeparators(path);
    QStringList items = m_items;
    items.removeAll(added);
    items.prepend(added);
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
    const qsizetype place = m_items.indexOf(oldPath);
    if (place < 0)
        return false;
    QStringList items = m_items;
    items[place] = newPath;
    setItems(items);
    return true;
}

void CRecentItems::removeMissingItems()
{
    if (std::exchange(m_isLooking, true))
        return;
    const auto look = [items = m_items] {
        QStringList missing = items;
        missing.removeIf([](const QString &path) { return QFileInfo::exists(path); });
        return missing;
    };
    runInBackground(this, look, [this](const QStringList &missing) {
        m_isLooking = false;
        for (const QString &path : missing)
            removeItem(path);
    });
}

void CRecentItems::setItems(const QStringList &items)
{
    m_items = items;
    rebuildMenu();
    m_saveTimer.start();
}

void CRecentItems::rebuildMenu()
{
    // One of the old actions may be what brought us here.
    for (QAction *action : actions()) {
        removeAction(action);
        action->deleteLater();
    }
    for (int i = 0; i < m_items.size(); ++i) {
        const QString path = m_items[i];
        QAction *const action =
            addAction(recentItemText(m_type, i + 1, path, fontMetrics(), kTextWidth));
        action->setToolTip(path);
        connect(action, &QAction::triggered, this, [this, path] { emit openRecentItem(path); });
    }
    menuAction()->setEnabled(!m_items.isEmpty());
}

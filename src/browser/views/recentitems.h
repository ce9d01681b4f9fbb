#pragma once

#include "utils/singleshottimer.h"

#include <QMenu>
#include <QStringList>

class QFontMetrics;

/// The menu of the pictures or folders that were used last. It keeps them in the settings.
///
/// Some may be away, with the disk or share that they are on. These stay in the list, but the menu
/// doesn't show them.
///
/// While there are none, the menu and the action that opens it are disabled. Call `rebuildMenu`
/// once after it was made the menu of an action.
class CRecentItems : public QMenu
{
    Q_OBJECT

public:
    enum Type { Files = 1, Folders = 3 };

    CRecentItems(const QString &settingsKey, Type type, QWidget *parent);
    ~CRecentItems() override;

    void rebuildMenu();

    /// Most recent first.
    const QStringList &items() const { return m_items; }
    /// The latest one that isn't away; empty when there is none.
    QString latestItem() const;

    void addItem(const QString &path); ///< or moves it to the front
    bool removeItem(const QString &path);
    /// False when the old path isn't listed.
    bool renameItem(const QString &oldPath, const QString &newPath);
    /// Also notices which are away. Looks for them in the background, as disks in a network may
    /// take long to respond.
    void removeMissingItems();
    /// Whether the path is away, with a disk or share that items are on.
    bool isAway(const QString &path) const;

signals:
    void openRecentItem(const QString &path);

private:
    void loadItems();
    void saveItems();
    void setItems(const QStringList &items);

    const QString m_settingsKey;
    const Type m_type;
    QStringList m_items;
    QStringList m_hidden;     // those that are away
    QStringList m_volumes;    // on which the items are, by the first folder of each
    bool m_isLooking = false; // for missing ones
    SingleshotTimer m_saveTimer;
};

/// What the menu shows for a path: a number and the name, shortened to a width where that loses
/// least.
QString recentItemText(CRecentItems::Type type, int number, const QString &path,
                       const QFontMetrics &metrics, int width);

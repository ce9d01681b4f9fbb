#pragma once

#include "utils/singleshottimer.h"

#include <QObject>
#include <QPersistentModelIndex>
#include <QStringList>

class QAbstractItemModel;

/// The place of a picture in a list of files, and the pictures before and after it.
struct FileNeighbours
{
    int row = -1; ///< of the picture, or the first one when it isn't in the list
    QString previous;
    QString next;
};

/// Finds the pictures before and after the open one in the browser's list. Wraps around at its
/// ends, and skips what can't be opened.
///
/// A folder's rows are added in thousands of small runs. So each row is checked once, when it is
/// added, and the picture's own row is kept from then on.
class CMainWindowFilesNavigator : public QObject
{
    Q_OBJECT

public:
    CMainWindowFilesNavigator(QAbstractItemModel &files, QObject *parent);

    /// The open picture, an empty path for none. When it is removed from the list, its neighbours
    /// are still known.
    void setCurrentFile(const QString &path);
    /// Skips a file that turned out to be damaged, until it changes or another picture is opened.
    void passOver(const QString &path);
    void forgetPassedOver() { m_passedOver.clear(); }
    QString previousFile() const { return neighbours().previous; }
    QString nextFile() const { return neighbours().next; }
    /// Such as "3/12".
    QString counterText() const;

signals:
    /// The previous or next picture has changed.
    void neighboursChanged();

private:
    FileNeighbours neighbours() const;
    /// Whether the open picture is in the list.
    bool isListed() const;
    /// Keeps the row of the open picture, if it is one of these.
    void lookAt(int first, int last);
    void onRowsChanged(const QModelIndex &first, const QModelIndex &last, const QList<int> &roles);
    void onRowsAboutToBeRemoved(const QModelIndex &parent, int first, int last);

    QAbstractItemModel &m_files;
    QString m_current;
    // Of the open picture or, when that was removed, of the one after it. Invalid when it was never
    // in the list, or all were removed.
    QPersistentModelIndex m_row;
    bool m_wasListed = false;
    QStringList m_passedOver; // the keys of their paths
    SingleshotTimer m_change; // of the list; several in a row are reported once
};

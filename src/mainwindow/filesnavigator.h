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

/// Steps from the open picture to the next one of the browser's list. Goes round at its ends, and
/// passes over what can't be opened.
///
/// A folder comes in thousands of small runs of rows. So each row is looked at once, when it comes,
/// and the picture's own row is kept from then on.
class CMainWindowFilesNavigator : public QObject
{
    Q_OBJECT

public:
    CMainWindowFilesNavigator(QAbstractItemModel &files, QObject *parent);

    /// The open picture, an empty path for none. When it leaves the list, its neighbours can still
    /// be reached from it.
    void setCurrentFile(const QString &path);
    /// A file that turned out to be damaged. It is no neighbour until it changes, or another
    /// picture was opened.
    void passOver(const QString &path);
    void forgetPassedOver() { m_passedOver.clear(); }
    QString previousFile() const { return neighbours().previous; }
    QString nextFile() const { return neighbours().next; }
    /// Such as "3/12".
    QString counterText() const;

signals:
    /// Other pictures are the neighbours now.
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
    // Of the open picture, or of the one after it, when it was removed. Invalid when it never was
    // in the list.
    QPersistentModelIndex m_row;
    QStringList m_passedOver; // the keys of their paths
    SingleshotTimer m_change; // of the list, to be told when all that comes together is there
};

#pragma once

#include "utils/singleshottimer.h"

#include <QObject>
#include <QPersistentModelIndex>
#include <QStringList>

#include <optional>

class QAbstractItemModel;
class QFileInfo;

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

    /// The open picture, an empty path for none.
    void setCurrentFile(const QString &path);
    /// A file that turned out to be damaged. It is no neighbour until another picture was opened.
    void passOver(const QString &path);
    void forgetPassedOver() { m_passedOver.clear(); }
    QString previousFile() { return neighbours().previous; }
    QString nextFile() { return neighbours().next; }
    /// Such as "3/12".
    QString counterText();

public slots:
    /// Before it leaves the list. Its neighbours can still be reached from it.
    void onFileWillBeRemoved(const QFileInfo &file);

signals:
    /// Other pictures are the neighbours now.
    void neighboursChanged();

private:
    FileNeighbours neighbours();
    /// Keeps the row of the open picture, if it is one of these.
    void lookAt(int first, int last);

    QAbstractItemModel &m_files;
    QString m_current;
    QPersistentModelIndex m_row; // invalid when the open picture isn't in the list
    QStringList m_passedOver;    // the keys of their paths
    std::optional<FileNeighbours> m_lastNeighbours; // of the open picture, when it was removed
    SingleshotTimer m_change; // of the list, to be told when all that comes together is there
};

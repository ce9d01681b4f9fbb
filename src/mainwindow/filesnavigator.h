#pragma once

#include <QObject>
#include <QStringList>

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
    const QString &previousFile() { return neighbours().previous; }
    const QString &nextFile() { return neighbours().next; }
    /// Such as "3/12".
    QString counterText();

public slots:
    /// Before it leaves the list. Its neighbours can still be reached from it.
    void onFileWillBeRemoved(const QFileInfo &file);

signals:
    /// Other pictures are the neighbours now.
    void neighboursChanged();

private:
    const FileNeighbours &neighbours();
    void onFilesChanged();

    QAbstractItemModel &m_files;
    QString m_current;
    QStringList m_passedOver; // the keys of their paths
    FileNeighbours m_neighbours;
    bool m_isStale = false;
    bool m_wasRemoved = false; // the open picture; then its neighbours stay as they were
};

#pragma once

#include <QTreeView>

class CustomFileSystemModel;

/// The folder tree beside the thumbnails. It reports where the user goes.
class DirTreeView : public QTreeView
{
    Q_OBJECT

public:
    explicit DirTreeView(QWidget *parent = nullptr);

    /// Opens the tree down to the folder and makes it the current one.
    void expandToFolder(const QString &folder);
    void scrollTo(const QModelIndex &index, ScrollHint hint = EnsureVisible) override;

signals:
    void navigationRequested(const QString &path);
    /// The disk or share with the current folder is gone, and this folder is the current one now.
    void volumeWasLost(const QString &nowAt);

protected:
    void contextMenuEvent(QContextMenuEvent *event) override;
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;
    void rowsAboutToBeRemoved(const QModelIndex &parent, int start, int end) override;

private:
    void onFoldersInserted();
    void openInFileManager();
    void createFolder();

    CustomFileSystemModel *const m_model;
    bool m_keepsCurrentVisible = false; // while folders are loaded above it
    bool m_isLosingRows = false;
};

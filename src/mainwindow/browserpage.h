#pragma once

#include <QWidget>

#include <memory>

class BrowserBar;
class CMainWindowFilesNavigator;
class CRecentFilesSortModel;
class CRecentItems;
class CThumbnailsView;
class OpenedFile;
class QFileInfo;

namespace DiskCache {
class CQImageDiskCache;
}

namespace Ui {
class BrowserPage;
}

/// The page on which the user finds pictures: in folders, or among those opened lately.
class BrowserPage : public QWidget
{
    Q_OBJECT

public:
    /// The bar of the page offers these commands of the window, too.
    BrowserPage(const OpenedFile &picture, QAction *open, QAction *openFolder, QAction *fullScreen);
    ~BrowserPage() override;

    void returnFromPicture();
    /// Shows the folder of the picture just left, and selects the picture.
    void selectPicture(const QString &path);
    /// The text of the command that leads back from the picture.
    QString returnText() const;
    void onPictureOpened(const QString &path, bool addToRecentFiles);
    /// The user has edited the open picture. So it becomes a recent one, however it was opened.
    void onPictureChanged();
    /// Sets the picture whose neighbours come next, so that the user can step on while it loads.
    void setCurrentPicture(const QString &path);
    /// While a picture is opened, no others are read.
    void pauseReading(bool isPaused);
    /// The file couldn't be opened, so stepping through the pictures skips it.
    void passOver(const QString &path);

    /// Lets the user choose a folder; empty when none was chosen.
    QString askForFolder() const;
    /// Shows the folder in place of the recent pictures, or a message when it doesn't exist.
    void openFolder(const QString &folder);

    /// Whether there are other pictures beside the open one.
    bool hasPreviousFile() const;
    bool hasNextFile() const;
    /// The number of the open picture among all, such as "3/12".
    QString counterText() const;

    /// Adds the menus of recent pictures and folders to these commands of the window.
    void setRecentMenus(QAction *files, QAction *folders);
    /// Removes from these menus what was deleted. Call it before they are shown.
    void updateRecentMenus();

    void retranslate();

public slots:
    void openPreviousFile();
    void openNextFile();

signals:
    void requestToOpenFile(const QString &path, bool addToRecentFiles);
    void neighboursChanged();
    /// The open picture has to be closed first.
    void requestToOpenFolder(const QString &folder);
    void fileWasRenamed(const QString &oldPath, const QString &newPath);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    enum SetLocalDirFlags {
        SetLocalDirNoRecent,
        SetLocalDirAddToRecent, // the folder becomes the latest of the recent folders
    };

    void connectRecentLists();
    void createLeftToolbar();
    void connectFolderView();
    void connectThumbnails(CThumbnailsView *view);
    void connectNavigator();
    void connectRefreshing();

    void onFirstShown();
    /// Otherwise it shows the recent pictures.
    bool isShowingFolders() const;
    CThumbnailsView *shownView() const;
    void switchFileBrowserView();
    void placePageTriangle();
    /// Of the selected picture, else of the folder.
    QString shownPath() const;
    void updateShownPath();
    void updateRecentFiles();
    void refresh();
    void scrollToSelection();
    QString defaultImageBrowserDir() const;
    /// Shows a folder. If it doesn't exist, the present one stays, or the nearest above that.
    void setImageBrowserLocalDir(const QString &newDir,
                                 SetLocalDirFlags flags = SetLocalDirAddToRecent);

    void onUserWantsToOpenFile(const QString &path);
    void onFolderRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder);
    void onFolderRemoved(const QFileInfo &folder);
    void onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void renameRecentFile(const QString &oldPath, const QString &newPath);
    void followPicture(const QString &formerPath);

    const std::unique_ptr<Ui::BrowserPage> m_ui;
    const OpenedFile &m_picture;
    QAction *m_open;
    QAction *m_openFolder;
    const std::unique_ptr<DiskCache::CQImageDiskCache> m_thumbnailCache;
    CRecentItems *m_recentFiles;
    CRecentItems *m_recentFolders;
    CRecentFilesSortModel *m_recentOrder;
    CMainWindowFilesNavigator *m_navigator;
    BrowserBar *m_bar;
    QWidget *m_pageTriangle;
    QString m_currentDir;
    bool m_firstShown = false;
};

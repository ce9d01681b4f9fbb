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
    /// Shows and selects the picture just left, where the user chose it.
    void selectPicture(const QString &path);
    /// What the way back from the picture is called.
    QString returnText() const;
    void onPictureOpened(const QString &path, bool addToRecentFiles);
    /// The user works on the open picture. So it is a recent one, however it was reached.
    void onPictureChanged();
    /// Counts from this one, so that the user can go on while it loads.
    void setCurrentPicture(const QString &path);
    /// While a picture is opened, the others wait for it.
    void pauseReading(bool isPaused);
    /// This one couldn't be opened: the user gets past it.
    void passOver(const QString &path);

    /// The user chooses the folder; empty when none was chosen.
    QString askForFolder() const;
    /// Shows the folder in place of the recent pictures. Tells the user when it doesn't exist.
    void openFolder(const QString &folder);

    /// Whether there are other pictures beside the open one.
    bool hasPreviousFile() const;
    bool hasNextFile() const;
    /// Tells which picture of how many is open.
    QString counterText() const;

    /// Gives these commands of the window menus with what was opened lately.
    void setRecentMenus(QAction *files, QAction *folders);
    /// What was deleted leaves these menus. Call it before they are shown.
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
    /// Else the recent pictures.
    bool isShowingFolders() const;
    CThumbnailsView *shownView() const;
    void switchFileBrowserView();
    void placePageTriangle();
    /// Of the selected picture, else of the folder.
    QString shownPath() const;
    void updateShownPath();
    void showRecentFiles();
    void refresh();
    void scrollToSelection();
    QString defaultImageBrowserDir() const;
    /// Shows a folder, or the nearest one that exists.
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

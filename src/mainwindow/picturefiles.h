#pragma once

#include "pictureloader.h"
#include "postponedactions.h"
#include "processing/applicationmode.h"
#include "utils/singleshottimer.h"

#include <QObject>

#include <functional>
#include <optional>

class ICorrectionModuleHost;
class IProcessEngine;
class LoadingLabel;
class PictureSaving;
class QWidget;

/// Opens and closes the picture of the window. Changes that no file has yet are never lost without
/// a question.
///
/// A picture loads in the background, while the one before still shows. Whatever wants to open or
/// close a picture while a dialog is open, or while the program takes no input, has to wait.
class PictureFiles : public QObject
{
    Q_OBJECT

public:
    /// The pages tell how far a picture is loaded.
    PictureFiles(QWidget &window, QWidget &pages, PictureSaving &saving, IProcessEngine &engine,
                 ICorrectionModuleHost &corrections, ApplicationMode mode);
    ~PictureFiles() override;

    /// Begins to load a picture, without a question about the present one. Tells the user why when
    /// it can't be opened.
    void openFile(const QString &path, bool addToRecentFiles = true);
    bool openPicture(const CJuvImageWrapperPtr &picture, bool addToRecentFiles = false);
    bool isLoading() const { return m_loading.has_value(); }
    /// Whether there is a picture to come, or one whose first preview is.
    bool isOpening() const;
    /// The present picture stays. False when none was loading.
    bool cancelLoading();
    /// Whether pictures can be opened and closed now.
    bool isFree() const { return m_postponed.isFree(); }
    /// Runs the action as soon as it is so. Only the last one that waits is run.
    void whenFree(std::function<void()> action);
    /// Whether there are changes that no file has yet. Those that the user has given up for the
    /// sake of the picture that loads don't count.
    bool isPictureChanged() const;
    /// Whether changes are saved without a question, as hosts may ask for.
    void setSavingUnasked(bool unasked) { m_savesUnasked = unasked; }
    /// The next time there is a question all the same.
    void askNextTime() { m_asksNextTime = true; }
    /// Some picture was renamed, perhaps the one that loads.
    void onFileRenamed(const QString &oldPath, const QString &newPath);

    /// Asks about unsaved changes, and waits for files that are being saved. False when the window
    /// has to stay open.
    bool prepareToQuit();

public slots:
    /// Without a path the user chooses the file.
    void saveOldAndOpenNewFile(const QString &path = {}, bool addToRecentFiles = true);
    bool closeOpenedFile();
    void tellRefusal(const QString &path);

signals:
    void loadingStarted(const QString &path);
    /// A picture is being read from now on, or isn't any more. On a slow disk it should be alone.
    void readingChanged(bool isReading);
    /// The user is told why next. The file may change meanwhile, as when it is still being copied.
    void pictureRefused(const QString &path);
    /// The user knows why.
    void openingFailed(const QString &path);
    /// The present picture goes, to make room for another or for none.
    void aboutToReset();
    void pictureOpened(const QString &path, bool addToRecentFiles);
    /// An empty path when none was open.
    void pictureClosed(const QString &path);
    /// The first preview of the picture is there: now it can be edited.
    void pictureShown();
    void captionChanged();
    void pictureChangedChanged();

private:
    using Busy = PostponedActions::Busy;
    struct Loading
    {
        QString path;
        bool addToRecentFiles;
        bool isLossAgreed;                        // of the changes that there were
        std::optional<LoadedPicture> loaded = {}; // until it may take the place of the present one
        bool isSecondTry = false;
    };
    enum class Changes { Kept, Saved, Discarded };

    bool isStandalone() const { return m_mode == ApplicationMode::Standalone; }
    void postpone(std::function<void()> request);
    void load();
    /// If there is one, and the present picture may go.
    void openLoaded();
    void refuse(const QString &path, const QString &reason);
    Changes askAboutChanges();
    void resetBeforeOpen();
    void onProcessingFinished();
    void onProcessingError(int errorCode);
    void showProcessingError(int errorCode);
    void onOutOfMemory();
    /// When it turns out that the present picture can't be shown at all.
    void giveUpPicture();

    QWidget &m_window;
    PictureSaving &m_saving;
    IProcessEngine &m_engine;
    ICorrectionModuleHost &m_corrections;
    const ApplicationMode m_mode;
    PictureLoader m_loader;
    LoadingLabel *m_loadingLabel;
    std::optional<Loading> m_loading;
    QString m_lastUsedPictureDir;
    bool m_savesUnasked = false;
    bool m_asksNextTime = false;
    bool m_shown = false; // the first preview was finished
    bool m_showingError = false;
    bool m_wasOutOfMemory = false; // with the present picture
    SingleshotTimer m_calm{5000};  // since a picture went
    PostponedActions m_postponed;
    bool m_isLossAgreed = false; // of the changes, for the sake of the request that waits
};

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

/// Opens and closes the picture of the window. Unsaved changes are never lost without a question.
///
/// A picture loads in the background, while the previous one still shows. Another one that is
/// opened meanwhile takes its place. Requests to open or close a picture wait while a dialog is
/// open or the program takes no input.
class PictureOpening : public QObject
{
    Q_OBJECT

public:
    /// The progress of loading is shown over the pages.
    PictureOpening(QWidget &window, QWidget &pages, PictureSaving &saving, IProcessEngine &engine,
                   ICorrectionModuleHost &corrections, ApplicationMode mode);
    ~PictureOpening() override;

    /// Starts to load a picture, without a question about the present one. When it can't be opened,
    /// the user is shown why.
    void openFile(const QString &path, bool addToRecentFiles = true);
    bool openPicture(const CJuvImageWrapperPtr &picture, bool addToRecentFiles = false);
    bool isLoading() const { return m_loading.has_value(); }
    /// Whether a picture is loading, or its first preview isn't finished yet.
    bool isOpening() const;
    /// The present picture stays. False when none was loading.
    bool cancelLoading();
    /// Whether pictures can be opened and closed now.
    bool isFree() const { return m_postponed.isFree(); }
    /// Runs the action as soon as `isFree()`. Of several that wait, only the last one is run.
    void whenFree(std::function<void()> action);
    /// Whether there are unsaved changes. Those that the user has agreed to lose for the picture
    /// that is loading don't count.
    bool isPictureChanged() const;
    /// Whether changes are saved without a question, as hosts may ask for.
    void setSavingUnasked(bool unasked) { m_savesUnasked = unasked; }
    /// Asks all the same before the picture is closed next.
    void askNextTime() { m_asksNextTime = true; }
    /// Some picture was renamed, perhaps the one that is loading.
    void onFileRenamed(const QString &oldPath, const QString &newPath);

    /// Asks about unsaved changes, and waits for files that are being saved. False when the window
    /// has to stay open.
    bool prepareToQuit();

public slots:
    /// Without a path the user chooses the file.
    void saveOldAndOpenNewFile(const QString &path = {}, bool addToRecentFiles = true);
    bool closeOpenedFile();
    void showRefusal(const QString &path);

signals:
    void loadingStarted(const QString &path);
    /// Reading a picture starts or ends. Meanwhile nothing else should be read, as the disk may be
    /// slow.
    void readingChanged(bool isReading);
    /// Emitted before the message box, as the file may change while that is open.
    void pictureRefused(const QString &path);
    /// Emitted after the message box.
    void openingFailed(const QString &path);
    /// The present picture is being closed, perhaps for another one.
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
        bool isLossAgreed;                        // the user gives up the present picture's changes
        std::optional<LoadedPicture> loaded = {}; // waits until it may replace the present one
        bool wasUnfinished = false;               // the file, when it was read
        bool isSecondTry = false;
    };
    enum class Changes { Kept, Saved, Discarded };

    bool isStandalone() const { return m_mode == ApplicationMode::Standalone; }
    void postpone(std::function<void()> request);
    void load();
    /// Does nothing unless a picture is loaded and may replace the present one.
    void openLoaded();
    void refuse(const QString &path, const QString &reason);
    /// Applies the open tool. Asks about unsaved changes, and saves them if wanted. `Discarded`
    /// also when there are none.
    Changes settleChanges();
    void resetBeforeOpen();
    void onProcessingFinished();
    void onProcessingError(int errorCode);
    void showProcessingError(int errorCode);
    void onOutOfMemory();
    /// Closes the present picture, which can't be shown at all.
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
    SingleshotTimer m_calm{5000};  // since a picture was closed
    PostponedActions m_postponed;
    bool m_isLossAgreed = false; // the user gives up the changes for the waiting request
};

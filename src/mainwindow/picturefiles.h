#pragma once

#include "bridge/juvimagewrapper.h"
#include "windowcontext.h"

#include <QMessageBox>
#include <QObject>

#include <functional>

class PictureSaving;

/// Opens and closes the picture of the window. Changes that no file has yet are never lost without
/// a question.
///
/// Events are handled while a picture loads or the user is asked. Whatever then wants to open or
/// close a picture has to wait until that is over.
class PictureFiles : public QObject
{
    Q_OBJECT

public:
    explicit PictureFiles(const WindowContext &context);
    ~PictureFiles() override;

    PictureSaving &saving() { return *m_saving; }

    /// Opens without a question about the present picture. Tells the user why when it can't.
    bool openFile(const QString &path, bool addToRecentFiles = true);
    bool openPicture(const CJuvImageWrapperPtr &picture, bool addToRecentFiles = false);
    /// Whether there are changes that no file has yet.
    bool isPictureChanged() const;
    /// Some picture was renamed, perhaps the opened one.
    void onFileRenamed(const QString &oldPath, const QString &newPath);

    /// Asks about unsaved changes, and waits for files that are being saved. False when the window
    /// has to stay open.
    bool prepareToQuit();

public slots:
    /// Without a path the user chooses the file. True also when the user chose none.
    bool saveOldAndOpenNewFile(const QString &path = {}, bool addToRecentFiles = true);
    bool closeOpenedFile();
    void showUnsupportedMessage();

signals:
    /// The present picture goes, to make room for another or for none.
    void aboutToReset();
    void pictureOpened(const QString &path, bool addToRecentFiles);
    void pictureClosed();
    /// The first preview of the picture is there: now it can be edited.
    void pictureShown();
    void captionChanged();
    void pictureChangedChanged();

private:
    class Busy;
    enum class Changes { Kept, Saved, Discarded };

    /// While busy, keeps the action for later and answers true.
    bool isPostponed(std::function<void()> action);
    Changes askAboutChanges();
    void resetBeforeOpen();
    void onProcessingFinished();
    void onProcessingError(int errorCode);
    void showProcessingError(int errorCode);

    const WindowContext m_context;
    PictureSaving *m_saving;
    QString m_lastUsedPictureDir;
    bool m_shown = false; // the first preview was finished
    bool m_showingError = false;
    int m_busy = 0;
    std::function<void()> m_postponed;
};

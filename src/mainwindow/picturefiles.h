#pragma once

#include "windowcontext.h"

#include <QMessageBox>
#include <QObject>

/// Opens, saves and closes the picture of the window. Changes that no file has yet are never lost
/// without a question.
class PictureFiles : public QObject
{
    Q_OBJECT

public:
    using Answer = QMessageBox::StandardButton;

    explicit PictureFiles(const WindowContext &context);
    ~PictureFiles() override;

    /// Opens without a question about the present picture. Tells the user why when it can't.
    bool openFile(const QString &path, bool addToRecentFiles = true);
    /// Whether there are changes that no file has yet.
    bool isPictureChanged() const { return m_changed; }
    /// The picture was renamed by somebody else.
    void onOpenedFileRenamed(const QString &newPath);
    /// Asks about unsaved changes and waits for running saves. Anything but Cancel lets the window
    /// close.
    Answer saveImageBeforeClosing();

public slots:
    /// Without a path the user chooses the file. True also when the user chose none.
    bool saveOldAndOpenNewFile(const QString &path = {}, bool addToRecentFiles = true);
    bool saveOpenedFile();
    /// The suffix preselects the format.
    bool saveOpenedFileAs(const QString &suffix = {});
    bool closeOpenedFile();

signals:
    /// The present picture goes, to make room for another or for none.
    void aboutToReset();
    void pictureOpened(const QString &path, bool addToRecentFiles);
    void pictureClosed();
    void pictureChangedChanged(bool changed);
    void captionChanged();

private:
    void resetBeforeOpen();
    void setPictureChanged(bool changed);
    /// The user's decision about unsaved changes; false to leave all as it is.
    bool saveOrDiscardChanges();
    bool saveImageToFile(const QString &path);

    const WindowContext m_context;
    QString m_lastUsedPictureDir;
    bool m_changed = false;
};

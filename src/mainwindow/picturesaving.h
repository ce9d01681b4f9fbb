#pragma once

#include "framework/filestamp.h"
#include "framework/status.h"
#include "processing/applicationmode.h"
#include "sharewaiting.h"

#include <QObject>

#include <optional>

class IProcessEngine;
class OpenedFile;
class QWidget;

namespace Juv {
struct UnfinishedSave;
}

namespace JUV_NAMESPACE {
class PhotoshopDataStructure;
}

/// Writes the corrected picture to files. The standalone program saves in the background, while the
/// user goes on working.
class PictureSaving : public QObject
{
    Q_OBJECT

public:
    /// The host is the request of a program that hands over pixels instead of a file, else null.
    PictureSaving(QWidget &window, IProcessEngine &engine, const OpenedFile &file,
                  ApplicationMode mode, JUV_NAMESPACE::PhotoshopDataStructure *host);
    ~PictureSaving() override;

    /// Whether there are files that are being saved, or could not be saved until now.
    bool hasUnsavedFiles() const;
    /// Drops the files that wait to be saved.
    void cancel();
    /// Asks whether to quit although files aren't saved.
    bool askToQuitWithoutSaving();

    /// Waits for all files. When some are not saved, or the user doesn't want to wait any longer,
    /// asks whether to quit all the same. False when the window has to stay open.
    bool finishBeforeQuitting();

    /// Whether the program itself is writing the opened picture to its files.
    bool isSavingPicture() const { return !m_beingSaved.isEmpty(); }
    /// Waits for that. False when it failed, which was reported to the user.
    bool waitForPicture();
    /// Whether a picture is being written to that file, by the program or its saver.
    bool isWriting(const QString &path) const;

    /// Offers the safety copies of pictures whose files were being overwritten when the program
    /// ended.
    void offerUnfinishedSaves();
    /// Whether a picture was saved or handed to the saver since the program began; a host
    /// application asks for it.
    bool isImageSaved() const { return m_imageSaved; }

public slots:
    /// Replaces the file of the picture. If it may ask, it does so before anything would be lost.
    bool save(bool mayAsk = true);
    /// The user chooses name and format. True once the save has begun.
    bool saveAs();

signals:
    /// A file is being saved, was saved, or failed to be.
    void resultsChanged();
    /// Saving failed, so the opened picture has unsaved changes again. Emitted before the user is
    /// notified.
    void pictureNotSaved();

private:
    struct FormatOptions
    {
        int jpegQuality = 100;
        bool tiffCompress = false;
        bool tiffTo8Bits = false;
    };
    struct Failure
    {
        QString path;
        Juv::ImageStatusCode reason{};
    };

    /// Hands the corrected pixels back. Also true when the host is gone and the user discards the
    /// changes.
    bool saveToHost();
    /// False when the user cancels.
    bool saveToFile(const QString &path, bool mayAsk = true);
    bool replaceOpenedFile(bool mayAsk);
    bool saveCopy(const QString &path);
    /// Replaces the file only if it has that stamp, or any file when there is none. For a host it
    /// also waits until the file is written.
    bool startSaving(const QString &path, const FormatOptions &options,
                     const std::optional<Juv::FileStamp> &replaced);
    /// None when the user cancels.
    std::optional<FormatOptions> askForOptions(const QString &path) const;

    void onFileSaveCompleted(bool success);
    void onSaved(bool success);
    void onNotSaved(const Failure &failure);
    void showFailure(Juv::ImageStatusCode reason) const;
    /// The box that waits for the file goes first, or the two would lie on each other.
    void showFailureAfterWaiting(Juv::ImageStatusCode reason) const;
    /// Asks what to do with a file that somebody else has written meanwhile.
    void saveAfterOthers(const QString &path);
    /// Shows a box until it is known whether the file was written, or the user closes it.
    void warnOfSilence(const QString &path);
    void putBack(const Juv::UnfinishedSave &save);

    /// Whether files are being saved.
    bool isActive() const;
    qsizetype failedFilesCount() const;
    /// The question closes by itself once the predicate holds.
    bool askToQuit(const QStringList &names, qsizetype count, const ICustomWaitPredicate &isSaved);

    QWidget &m_window;
    IProcessEngine &m_engine;
    const OpenedFile &m_file;
    ShareWaiting m_shares;
    const bool m_isStandalone;
    JUV_NAMESPACE::PhotoshopDataStructure *m_host;
    QStringList m_beingSaved; // by the program itself
    Failure m_failure;        // of the save that ends next
    bool m_imageSaved = false;
    bool m_lastSaveSucceeded = false;
};

#pragma once

#include "filessource.h"

#include <QObject>

#include <memory>
#include <stop_token>

/// Receives the files that a scanner finds, on the scanner's threads, several at a time.
class IFileItemReceiverInterface
{
public:
    virtual ~IFileItemReceiverInterface() = default;
    /// Whether a file of that name may be a picture.
    virtual bool acceptsName(const QFileInfo &file) const = 0;
    /// False when the file couldn't be read as a picture. Keeps nothing when it was stopped
    /// meanwhile.
    virtual bool receiveFile(const QFileInfo &file, const std::stop_token &stopped) = 0;
};

enum FilesScannerOption {
    /// The files may still be written: each is handed over when it is complete.
    WaitForCompleteFile = 1,
};
Q_DECLARE_FLAGS(FilesScannerOptions, FilesScannerOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(FilesScannerOptions)

/// Looks through folders and lists of files in the background, and hands each file over once.
class CFilesScanner : public QObject
{
    Q_OBJECT

public:
    explicit CFilesScanner(IFileItemReceiverInterface &receiver);
    /// Waits for the files that the receiver is reading.
    ~CFilesScanner() override;

    /// The newest source comes first. Empty files are skipped, unless they may still be written.
    void addSource(std::unique_ptr<IFilesSource> source, FilesScannerOptions options = {});
    /// Drops all files that weren't handed over. The receiver may still be reading a few others.
    void stop();
    /// During a pause no further file is read. `stop` also ends the pause.
    void setPaused(bool isPaused);
    /// False when the only files left are still being written by others.
    bool isScanning() const;

    /// Whether the file still has to be handed over.
    bool isFileScheduled(const QFileInfo &file) const;
    void forgetFile(const QFileInfo &file);

signals:
    void scanningStarted();
    void scanningFinished();

private:
    struct Private;
    const std::unique_ptr<Private> d;
};

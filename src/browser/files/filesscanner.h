#pragma once

#include "filessource.h"

#include <QObject>

#include <memory>

/// Takes the files that a scanner finds, on its threads.
class IFileItemReceiverInterface
{
public:
    virtual ~IFileItemReceiverInterface() = default;
    virtual void receiveFile(const QFileInfo &file) = 0;
};

enum FilesScannerOption {
    /// The files may still be written: each is handed over once it is complete.
    WaitForCompleteFile = 1,
};
Q_DECLARE_FLAGS(FilesScannerOptions, FilesScannerOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(FilesScannerOptions)

/// Looks through folders and lists in the background, and hands each file over once.
class CFilesScanner : public QObject
{
    Q_OBJECT

public:
    explicit CFilesScanner(IFileItemReceiverInterface &receiver);
    ~CFilesScanner() override;

    /// The newest source comes first.
    void addSource(std::unique_ptr<IFilesSource> source, FilesScannerOptions options = {});
    /// Drops what wasn't handed over yet. Afterwards no thread is with the receiver.
    void stop();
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

#pragma once

#include "saverlink/commands.h"

#include <QObject>

/// The link to a process that saves pictures while the user goes on working.
class IBackgroundSaver : public QObject
{
    Q_OBJECT

public:
    /// Hands a picture over, and starts the process when needed. False when it isn't available:
    /// then the caller has to save the picture.
    virtual bool process(const ApplicationCommand::CFileProcessCommand &command) = 0;
    /// Whether the process may still read a file, or write it. That ends with `processed`.
    virtual bool isReading(const QString &path) const = 0;
    virtual bool isWriting(const QString &path) const = 0;

signals:
    /// A picture that was handed over is saved, or has failed. Emitted again after each new try.
    void processed(const ApplicationCommand::CFileProcessCommand &command, bool success);
};

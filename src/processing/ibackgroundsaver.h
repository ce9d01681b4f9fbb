#pragma once

#include "saverlink/commands.h"

#include <QObject>

/// The link to a process that saves pictures while the user goes on working.
class IBackgroundSaver : public QObject
{
    Q_OBJECT

public:
    /// Hands a picture over, and starts the process when needed. False when it can't be had: then
    /// the picture is left to the caller.
    virtual bool process(const ApplicationCommand::CFileProcessCommand &command) = 0;
    /// Returns when the process won't read or write the file any more. Events are handled
    /// meanwhile, but no user input.
    virtual void waitForFile(const QString &path) = 0;

signals:
    /// How a picture ended that was handed over. Comes again after each new try.
    void processed(const ApplicationCommand::CFileProcessCommand &command, bool success);
};

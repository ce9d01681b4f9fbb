#pragma once

#include "saverlink/commands.h"

/// A picture that was handed over to be saved, with all that it takes to do so again. Its file
/// stays at hand, whoever renames, replaces or deletes it meanwhile. Another try replaces no file
/// that the first one wouldn't have replaced.
class PendingFile
{
public:
    explicit PendingFile(const ApplicationCommand::CFileProcessCommand &command);

    const ApplicationCommand::CFileProcessCommand &command() const { return m_command; }
    QString input() const { return m_command.inputFileName; }
    QString output() const { return m_command.outputFileName; }

    /// Whether this is the file, by whatever name. A newer one in its place is another.
    bool isMadeFrom(const QString &path) const;

    /// Where the user wants it now. He knows of the file that is there.
    void setOutput(const QString &path);

    /// Whether both are the same picture with the same corrections.
    bool hasSameResult(const PendingFile &other) const;

private:
    ApplicationCommand::CFileProcessCommand m_command;
};

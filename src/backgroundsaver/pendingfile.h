#pragma once

#include "saverlink/commands.h"

/// A picture that was handed over to be saved, with all that is needed to try again. Its file stays
/// readable, even if somebody renames, replaces or deletes it meanwhile. Another try only replaces
/// a file that the first one would have replaced.
class PendingFile
{
public:
    explicit PendingFile(const ApplicationCommand::CFileProcessCommand &command);

    const ApplicationCommand::CFileProcessCommand &command() const { return m_command; }
    QString input() const { return m_command.inputFileName; }
    QString output() const { return m_command.outputFileName; }

    /// Whether the path leads to this picture's file. A newer file in its place doesn't count.
    bool isMadeFrom(const QString &path) const;

    /// Another place that the user has chosen. A file that is there now may be replaced.
    void setOutput(const QString &path);

    /// Another picture was saved there since, which the user hasn't agreed to lose.
    void spareOutput() { m_command.replaced = Juv::FileStamp(); }

    /// Whether both are copies of the same picture in the same place. Only the newer one counts.
    bool hasSameFiles(const PendingFile &other) const;
    /// Whether both are the same picture with the same corrections and in the same format.
    bool hasSameResult(const PendingFile &other) const;

private:
    ApplicationCommand::CFileProcessCommand m_command;
};

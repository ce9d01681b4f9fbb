#pragma once

#include "saverlink/commands.h"

#include <QDateTime>

/// A picture that was handed over to be saved, with all that it takes to do so again.
class PendingFile
{
public:
    explicit PendingFile(const ApplicationCommand::CFileProcessCommand &command);

    const ApplicationCommand::CFileProcessCommand &command() const { return m_command; }
    QString input() const { return m_command.inputFileName; }
    QString output() const { return m_command.outputFileName; }

    void setOutput(const QString &path) { m_command.outputFileName = path; }

    /// Whether both are the same picture with the same corrections.
    bool hasSameResult(const PendingFile &other) const;
    /// Whether the corrections still belong to the file that they were made for.
    bool isInputUnchanged() const;

private:
    ApplicationCommand::CFileProcessCommand m_command;
    qint64 m_inputSize;
    QDateTime m_inputModified;
};

#include "pendingfile.h"

#include <QFileInfo>

PendingFile::PendingFile(const ApplicationCommand::CFileProcessCommand &command)
    : m_command(command)
{
    const QFileInfo file(command.inputFileName);
    m_inputSize = file.size();
    m_inputModified = file.lastModified();
}

bool PendingFile::hasSameResult(const PendingFile &other) const
{
    return input() == other.input() && m_command.dictionary == other.m_command.dictionary;
}

bool PendingFile::isInputUnchanged() const
{
    const QFileInfo file(m_command.inputFileName);
    return file.exists() && file.size() == m_inputSize && file.lastModified() == m_inputModified;
}

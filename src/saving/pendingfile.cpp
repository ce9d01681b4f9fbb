#include "pendingfile.h"

#include "framework/descriptor.h"

#include <QCoreApplication>

#include <filesystem>

PendingFile::PendingFile(const ApplicationCommand::CFileProcessCommand &command)
    : m_command(command),
      m_input(std::make_shared<Juv::Descriptor>(command.inputFileName.toStdString()))
{
    if (!m_command.replaced)
        setOutput(m_command.outputFileName);
    if (!m_input->IsOpen())
        return;
    m_command.inputOpenedAt =
        QString("/proc/%1/fd/%2").arg(QCoreApplication::applicationPid()).arg(int(*m_input));
    if (m_command.inputStamp.size < 0)
        m_command.inputStamp = Juv::StampOf(Juv::PathOf(*m_input));
}

bool PendingFile::isMadeFrom(const QString &path) const
{
    std::error_code error;
    return m_input->IsOpen() &&
           std::filesystem::equivalent(Juv::PathOf(*m_input), path.toStdString(), error);
}

void PendingFile::setOutput(const QString &path)
{
    m_command.outputFileName = path;
    m_command.replaced = Juv::StampOf(path.toStdString());
}

bool PendingFile::hasSameResult(const PendingFile &other) const
{
    return input() == other.input() && m_command.dictionary == other.m_command.dictionary;
}

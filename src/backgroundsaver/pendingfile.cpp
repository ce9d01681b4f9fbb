#include "pendingfile.h"

#include "bridge/imageformats.h"
#include "utils/background.h"

#include <QFileInfo>

#include <filesystem>

PendingFile::PendingFile(const ApplicationCommand::CFileProcessCommand &command)
    : m_command(command)
{
    const std::shared_ptr<const Juv::Descriptor> input(
        new Juv::Descriptor(command.inputFileName.toStdString()), deleteInBackground);
    if (!m_command.replaced)
        setOutput(m_command.outputFileName);
    if (!input->IsOpen())
        return;
    m_command.openedInput = input;
    if (m_command.inputStamp.size < 0)
        m_command.inputStamp = Juv::StampOf(Juv::PathOf(*input));
}

bool PendingFile::isMadeFrom(const QString &path) const
{
    std::error_code error;
    return m_command.openedInput && std::filesystem::equivalent(Juv::PathOf(*m_command.openedInput),
                                                                path.toStdString(), error);
}

void PendingFile::setOutput(const QString &path)
{
    m_command.outputFileName = path;
    m_command.replaced = Juv::StampOf(path.toStdString());
}

bool PendingFile::hasSameFiles(const PendingFile &other) const
{
    return input() == other.input() && output() == other.output();
}

bool PendingFile::hasSameResult(const PendingFile &other) const
{
    const auto formatOf = [](const PendingFile &file) {
        return CeUtils::editableFormatOfSuffix(QFileInfo(file.output()).suffix());
    };
    return input() == other.input() && formatOf(*this) == formatOf(other) &&
           m_command.dictionary == other.m_command.dictionary;
}

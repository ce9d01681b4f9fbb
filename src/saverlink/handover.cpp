#include "handover.h"

#include "platform/openfiles.h"

#include <QFile>

#include <sys/mman.h>

namespace ApplicationCommand {

// The text goes as a file in memory, too: it may be longer than a message.
bool handOver(const CApplicationCommand &command, int socket)
{
    QFile text;
    if (!text.open(memfd_create("command", MFD_CLOEXEC), QIODevice::WriteOnly,
                   QFileDevice::AutoCloseHandle) ||
        text.write(toProtocolData(command).toByteArray()) < 0 || !text.flush())
        return false;
    QList<int> files{text.handle()};
    const auto *const process = std::get_if<CFileProcessCommand>(&command);
    if (process && process->openedInput)
        files.append(*process->openedInput);
    return sendOpenFiles(socket, files);
}

std::optional<CApplicationCommand> takeOver(int socket)
{
    const QList<int> files = receiveOpenFiles(socket);
    if (files.isEmpty())
        return {};
    const Juv::Descriptor file(files.first());
    QFile text(QString::fromStdString(Juv::PathOf(file)));
    const auto data = text.open(QIODevice::ReadOnly)
                          ? IPC::CProtocolData::fromByteArray(text.readAll())
                          : std::nullopt;
    auto command = data ? fromProtocolData(*data) : std::nullopt;
    if (files.size() < 2)
        return command;
    const auto input = std::make_shared<Juv::Descriptor>(files.last());
    if (auto *const process = command ? std::get_if<CFileProcessCommand>(&*command) : nullptr)
        process->openedInput = input;
    return command;
}

} // namespace ApplicationCommand

#include "handover.h"

#include "platform/openfiles.h"
#include "utils/background.h"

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
    const Juv::Descriptor opened(files.first());
    std::shared_ptr<const Juv::Descriptor> input;
    if (files.size() > 1)
        input.reset(new Juv::Descriptor(files.last()), deleteInBackground);
    QFile text(QString::fromStdString(Juv::PathOf(opened)));
    text.open(QIODevice::ReadOnly);
    const auto data = IPC::CProtocolData::fromByteArray(text.readAll());
    auto command = data ? fromProtocolData(*data) : std::nullopt;
    if (auto *const process = command ? std::get_if<CFileProcessCommand>(&*command) : nullptr)
        process->openedInput = input;
    return command;
}

} // namespace ApplicationCommand

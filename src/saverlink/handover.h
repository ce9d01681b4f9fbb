#pragma once

#include "commands.h"

namespace ApplicationCommand {

/// Sends a command through a local socket, together with the picture's open file. It arrives even
/// when this process has ended. False when the other process takes nothing.
bool handOver(const CApplicationCommand &command, int socket);

/// The next command that has arrived, if there is one.
std::optional<CApplicationCommand> takeOver(int socket);

} // namespace ApplicationCommand

#pragma once

#include "commands.h"

namespace ApplicationCommand {

/// Leaves a command at the other end of a local socket, together with the picture's open file. It
/// is there also when this process has ended. False when the other process takes nothing.
bool handOver(const CApplicationCommand &command, int socket);

/// The next command that was left there, if there is one.
std::optional<CApplicationCommand> takeOver(int socket);

} // namespace ApplicationCommand

#pragma once

#include "log.h"

namespace JUV_NAMESPACE {

enum class LoggerType { File, Console };

/// Starts the log of this process: a banner, then the lines that came before.
///
/// Every start begins a new file "<name>.txt" and keeps the ones before it as numbered backups.
void initLogger(const QString &name, LoggerType type);

} // namespace JUV_NAMESPACE

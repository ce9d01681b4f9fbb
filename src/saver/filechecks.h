#pragma once

#include "saverlink/commands.h"

namespace BackgroundProcessing {

/// Whether a picture can be read and its copy written, without changing anything. Only the file
/// with the stamp, if any, may be replaced.
ApplicationCommand::SaveErrorCode checkFiles(const QString &inputPath, const QString &outputPath,
                                             const Juv::FileStamp &replaced);

} // namespace BackgroundProcessing

#pragma once

#include "saverlink/commands.h"

namespace BackgroundProcessing {

/// Whether a picture can be read and its copy written, without touching anything. Only that file is
/// replaced which the stamp tells, perhaps none.
ApplicationCommand::SaveErrorCode checkFiles(const QString &inputPath, const QString &outputPath,
                                             const Juv::FileStamp &replaced);

} // namespace BackgroundProcessing

#pragma once

#include "saverlink/commands.h"

namespace BackgroundProcessing {

/// Whether a picture can be read and its copy written, without touching anything. The flag tells
/// whether the user knew of a file at the output path: only such a one is replaced.
ApplicationCommand::SaveErrorCode checkFiles(const QString &inputPath, const QString &outputPath,
                                             bool outputExisted);

} // namespace BackgroundProcessing

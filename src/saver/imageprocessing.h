#pragma once

#include "framework/progress.h"
#include "framework/status.h"
#include "sourcefiles.h"

namespace BackgroundProcessing {

/// The code that a save with this result reports to the main program.
ApplicationCommand::SaveErrorCode errorOf(Juv::ImageStatusCode code);

/// Loads, corrects and writes a picture on the calling thread, and returns how that ended. Failures
/// are logged.
ApplicationCommand::CFileProcessingFinishedCommand
processImage(const ApplicationCommand::CFileProcessCommand &command, const SourceFiles &files,
             Juv::Progress &progress);

} // namespace BackgroundProcessing

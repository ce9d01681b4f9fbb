#pragma once

#include "framework/progress.h"
#include "framework/status.h"
#include "sourcefiles.h"

namespace BackgroundProcessing {

/// What the main program is told of a save that ended so.
ApplicationCommand::SaveErrorCode errorOf(Juv::ImageStatusCode code);

/// Loads, corrects and writes a picture on the calling thread, and tells how that ended. What fails
/// is logged.
ApplicationCommand::CFileProcessingFinishedCommand
processImage(const ApplicationCommand::CFileProcessCommand &command, const SourceFiles &files,
             Juv::Progress &progress);

} // namespace BackgroundProcessing

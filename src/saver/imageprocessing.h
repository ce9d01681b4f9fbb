#pragma once

#include "framework/progress.h"
#include "saverlink/commands.h"

namespace BackgroundProcessing {

/// Loads, corrects and writes a picture on the calling thread. What fails is logged.
ApplicationCommand::SaveErrorCode
processImage(const ApplicationCommand::CFileProcessCommand &command, Juv::Progress &progress);

} // namespace BackgroundProcessing

#pragma once

#include "bridge/juvimagewrapper.h"
#include "engine/agent.h"
#include "framework/safetycopy.h"
#include "framework/status.h"
#include "rendering.h"

#include <optional>

namespace Processing {

/// A corrected picture to be rendered at full size, as it was when that was requested.
struct SaveOrder
{
    CJuvImageWrapperPtr picture;
    std::shared_ptr<Juv::Agent> agent;
    Juv::Dictionary parameters;
};

struct FileOptions
{
    QString path; ///< the suffix chooses the format
    int jpegQuality = 0;
    bool tiffCompress = false;
    bool tiffTo8Bits = false;
    /// The file that may be replaced: what was there, or wasn't, when the user chose the path. By
    /// default any.
    std::optional<Juv::FileStamp> replaced = {};
};

struct SaveResult
{
    Juv::ImageStatus status{Juv::ImageStatusCode::Cancelled, {}};
    Juv::FileStamp file = {}; ///< as it was written
};

RenderedPicture renderFull(const SaveOrder &order, Juv::SampleType sampleType,
                           Juv::Progress &progress);
/// With the colour depth that the file needs.
RenderedPicture renderFor(const FileOptions &options, const SaveOrder &order,
                          Juv::Progress &progress);
/// Failures are logged.
SaveResult writeFile(const SaveOrder &order, const FileOptions &options,
                     const RenderedPicture &rendered, Juv::Progress &progress);
/// Renders and writes.
SaveResult saveFile(const SaveOrder &order, const FileOptions &options, Juv::Progress &progress);
/// Replaces the damaged or missing file by its safety copy.
Juv::ImageStatus finishSave(const Juv::UnfinishedSave &save);

} // namespace Processing

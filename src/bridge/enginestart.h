#pragma once

#include "framework/image.h"

#include <QFileInfo>
#include <QFlags>

#include <functional>
#include <optional>

enum class EngineStartFlag {
    Initialized = 1,
    BlurShapesReadable = 2, ///< else the miniature effect has no shapes: a broken installation
};
Q_DECLARE_FLAGS(EngineStartFlags, EngineStartFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(EngineStartFlags)

/// Told when a picture's camera isn't supported; on the thread that asked.
using UnsupportedImageObserver =
    std::function<void(const QFileInfo &, Juv::ImageFormatStatus,
                       const std::optional<Juv::UnifiedCameraIdentifier> &)>;

namespace CeUtils {

/// Starts the engine, whose messages go to the program's log from then on. No flags when it fails.
/// A second start does nothing and answers as the first.
EngineStartFlags initializeJuvEngineDefault(const QString &blurShapesPath);
/// Call when no picture is processed any more.
void releaseJuvEngine();

/// Which new or risky features the engine uses; empty when the file can't be read.
Juv::Dictionary readFeatureToggleFromFile(const QString &path);

/// 0 when the picture can be read.
Juv::ImageFormatStatus imageSupportStatus(const QString &path);
/// Install it before the first picture is opened.
void setUnsupportedImageObserver(UnsupportedImageObserver observer);

} // namespace CeUtils

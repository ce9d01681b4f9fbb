#pragma once

#include "framework/value.h"

#include <QFlags>
#include <QString>

enum class EngineStartFlag {
    Initialized = 1,
    BlurShapesReadable = 2, ///< else the miniature effect has no shapes: a broken installation
};
Q_DECLARE_FLAGS(EngineStartFlags, EngineStartFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(EngineStartFlags)

namespace CeUtils {

/// Starts the engine, whose messages go to the program's log from then on. No flags when it fails.
/// A second start does nothing and returns the same as the first.
EngineStartFlags initializeJuvEngineDefault(const QString &blurShapesPath);
/// Call when no picture is processed any more.
void releaseJuvEngine();

/// Which new or risky features the engine uses; empty when the file can't be read.
Juv::Dictionary readFeatureToggleFromFile(const QString &path);

} // namespace CeUtils

#pragma once

#include "framework/value.h"

#include <string>

namespace Juv::Engine {

struct Configuration
{
    Dictionary featureToggles;
    std::string blurShapesPath; ///< the Lua table of the miniature effect's shapes
};

/// Returned by `Initialize` when the engine can't work; any other value is success.
inline constexpr int kInitializeFailed = 1;

/// Call once before the first agent is made.
int Initialize(const Configuration &configuration);
/// Call once after each successful start, when no agent is left.
void Finalize();

} // namespace Juv::Engine

#pragma once

#include "log.h"

#include <string>
#include <utility>
#include <vector>

namespace JUV_NAMESPACE {

// What `initLogger` needs from log.cpp, which works without a logging library.

using CollectedLines = std::vector<std::pair<char, std::string>>;

void setLoggerInstance(const ILoggerInterface *logger);
CollectedLines takeCollectedLines();

} // namespace JUV_NAMESPACE

#include "engine.h"

#include "framework/logging.h"

#include <opencv2/core/utility.hpp>

namespace Juv::Engine {

int Initialize(const Configuration &)
{
    // Its errors reach callers as exceptions; what it prints besides belongs in no log.
    cv::setNumThreads(-1);
    return 0;
}

void Finalize() {}

} // namespace Juv::Engine

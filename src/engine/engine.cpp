#include "engine.h"

#include "blurshapes.h"
#include "framework/logging.h"
#include "framework/parallel.h"

namespace Juv::Engine {

int Initialize(const Configuration &configuration)
{
    StartWorkers();
    const std::string &shapes = configuration.blurShapesPath;
    if (!shapes.empty() && !BlurShapes::load(shapes))
        Log(LogLevel::kError, "Blur shapes can't be read: %s", shapes.c_str());
    return 0;
}

void Finalize() {}

} // namespace Juv::Engine

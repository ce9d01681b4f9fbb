// Lets the rooms above link until the engine has these. Real definitions win over weak ones.
#include "engine/agent.h"
#include "engine/engine.h"
#include "engine/keystoning.h"

#define PENDING __attribute__((weak))

namespace Juv {

struct Agent::Data
{
};
PENDING Agent::EvictionPolicy Agent::CreateDefaultAgentEvictionPolicy() { return {}; }
PENDING Agent::Agent(ImagePtr, const EvictionPolicy &) {}
PENDING Agent::~Agent() {}
PENDING Target *Agent::AddTarget(CorrectionMode, const Dictionary &) { return nullptr; }
PENDING bool Target::ComputeScaledOutputSize(unsigned int, Size &) { return false; }
PENDING bool IsPointsConfigurationValid(KeystoningTool, const std::vector<double> &, int, int)
{
    return true;
}
PENDING int Engine::Initialize(const Configuration &) { return 0; }
PENDING void Engine::Finalize() {}

} // namespace Juv

#pragma once

#include "engine/agent.h"
#include "engine/coordconverter.h"

#include <map>
#include <memory>
#include <string>

namespace Processing {

/// The targets of a picture's agent, for the use of one thread.
///
/// Each is kept under a name: the next time only its parameters change, and what the engine has
/// computed for it is kept.
class TargetCache
{
public:
    explicit TargetCache(std::shared_ptr<Juv::Agent> agent);
    ~TargetCache();
    TargetCache(const TargetCache &) = delete;
    TargetCache &operator=(const TargetCache &) = delete;

    /// Null when the picture can't be processed at all.
    Juv::Target *target(const std::string &name, Juv::CorrectionMode mode,
                        const Juv::Dictionary &parameters);
    /// Null when the parameters yield no picture. Valid until the next call with that name.
    const Juv::ICoordConverter *converter(const std::string &name,
                                          const Juv::Dictionary &parameters);
    void clear();

private:
    struct Entry
    {
        Juv::Target *target = nullptr; // belongs to the agent
        std::unique_ptr<Juv::ICoordConverter> converter;
    };

    const std::shared_ptr<Juv::Agent> m_agent;
    std::map<std::string, Entry> m_entries;
};

} // namespace Processing

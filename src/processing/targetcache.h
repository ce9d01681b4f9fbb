#pragma once

#include "engine/agent.h"
#include "engine/coordconverter.h"

#include <map>
#include <memory>
#include <string>

namespace Processing {

/// The targets that one thread uses of a picture's agent.
///
/// Each is kept under a name: the next time only its parameters change, and what the engine worked
/// out for it stays.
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
    /// Null when no picture can come of the parameters. Good until the next call of that name.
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

#include "targetcache.h"

#include "utils/log.h"

using namespace JUV_NAMESPACE;

namespace Processing {

TargetCache::TargetCache(std::shared_ptr<Juv::Agent> agent) : m_agent(std::move(agent)) {}

TargetCache::~TargetCache()
{
    clear();
}

Juv::Target *TargetCache::target(const std::string &name, Juv::CorrectionMode mode,
                                 const Juv::Dictionary &parameters)
{
    Entry &entry = m_entries[name];
    if (!entry.target) {
        entry.target = m_agent->AddTarget(mode, parameters);
    } else if (!(entry.target->Parameters() == parameters)) {
        entry.converter.reset();
        if (!entry.target->SetParameters(parameters)) {
            writeLog('E', "TargetCache::target",
                     "Setting parameters failed: " +
                         QString::fromStdString(parameters.StringRepr()));
        }
    }
    return entry.target;
}

const Juv::ICoordConverter *TargetCache::converter(const std::string &name,
                                                   const Juv::Dictionary &parameters)
{
    Juv::Target *const solved = target(name, Juv::CorrectionMode::Preview, parameters);
    if (!solved)
        return nullptr;
    Entry &entry = m_entries[name];
    if (!entry.converter && solved->EnsurePrepared())
        entry.converter = Juv::Target::GetCoordConverterFromOutputParams(solved->GetOutputParams());
    return entry.converter.get();
}

void TargetCache::clear()
{
    for (const auto &[name, entry] : m_entries) {
        if (entry.target)
            m_agent->RemoveTarget(entry.target->Name());
    }
    m_entries.clear();
}

} // namespace Processing

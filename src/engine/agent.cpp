#include "agent.h"

#include "framework/exception.h"
#include "framework/logging.h"
#include "targetdata.h"

#include <map>
#include <mutex>

namespace Juv {

struct Agent::Data
{
    std::shared_ptr<SharedPicture> picture; // null when there is nothing to process

    std::mutex mutex; // guards what follows
    std::map<std::string, std::unique_ptr<Target>> targets;
    int lastNumber = 0;

    Target *find(const std::string &name)
    {
        const std::lock_guard lock(mutex);
        const auto found = targets.find(name);
        return found == targets.end() ? nullptr : found->second.get();
    }
};

Agent::EvictionPolicy Agent::CreateDefaultAgentEvictionPolicy()
{
    return {};
}

Agent::Agent(ImagePtr image, const EvictionPolicy &) : m_data(std::make_unique<Data>())
{
    if (image && !image->Size().IsEmpty())
        m_data->picture = std::make_shared<SharedPicture>(std::move(image));
}

Agent::Agent() : m_data(std::make_unique<Data>()) {}

Agent::~Agent() = default;

std::shared_ptr<Agent> Agent::Clone() const
{
    const std::shared_ptr<Agent> clone(new Agent);
    if (m_data->picture)
        clone->m_data->picture = std::make_shared<SharedPicture>(*m_data->picture);
    return clone;
}

Target *Agent::AddTarget(CorrectionMode mode, const Dictionary &parameters)
{
    return AddTarget({}, mode, parameters);
}

Target *Agent::AddTarget(const std::string &name, CorrectionMode mode, const Dictionary &parameters)
{
    if (!m_data->picture)
        return nullptr;
    auto data = std::make_unique<Target::Data>();
    data->mode = mode;
    data->parameters = parameters;
    data->picture = m_data->picture;

    const std::lock_guard lock(m_data->mutex);
    data->name = name.empty() ? "Target" + std::to_string(++m_data->lastNumber) : name;
    std::unique_ptr<Target> &target = m_data->targets[data->name];
    target.reset(new Target(std::move(data)));
    return target.get();
}

void Agent::RemoveTarget(const std::string &name)
{
    std::unique_lock lock(m_data->mutex);
    const auto removed = m_data->targets.extract(name);
    lock.unlock(); // before the target goes
}

bool Agent::ScheduleProcess(const std::string &targetName, unsigned int scale, std::string &message,
                            ThreadGraph &graph)
{
    Target *const target = m_data->find(targetName);
    if (!target) {
        message = "There is no target " + targetName;
        return false;
    }
    const TargetStatus status = target->GetError(scale);
    message = status.message;
    if (!status.IsOk())
        return false;
    graph.m_work.push_back([target, scale](Progress *progress) {
        return target->m_data->renderOutput(scale, progress);
    });
    return true;
}

Dictionary Agent::GetOutputParameters(const std::string &targetName, unsigned int scale)
{
    Target *const target = m_data->find(targetName);
    return target ? target->GetOutputParams(scale) : Dictionary();
}

CalibrationModulePtr Agent::GetProfile() const
{
    return m_data->picture ? m_data->picture->module() : nullptr;
}

bool Agent::SetProfile(CalibrationModulePtr module)
{
    if (!m_data->picture)
        return false;
    const auto exif = m_data->picture->image().GetMetadata()->GetExifRepresentation();
    m_data->picture->setModule(std::move(module), exif.get());
    return true;
}

bool Agent::SetProfileWithImageInfo(CalibrationModulePtr module, const Exif &exif)
{
    if (!m_data->picture)
        return false;
    m_data->picture->setModule(std::move(module), &exif);
    return true;
}

bool ThreadGraph::Run(Progress *progress)
{
    m_cancelled = false;
    for (const auto &work : m_work) {
        try {
            if (work(progress))
                continue;
            m_cancelled = progress && progress->TestCancel();
        } catch (const Exception &failure) {
            Log(LogLevel::kError, "Rendering failed: %s. %s", failure.what(),
                failure.Details().c_str());
        }
        return false;
    }
    return true;
}

} // namespace Juv

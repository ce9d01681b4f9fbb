#pragma once

#include "calibrationmodule.h"
#include "coordconverter.h"
#include "framework/geometry.h"
#include "framework/image.h"
#include "framework/progress.h"
#include "framework/value.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Juv {

class ThreadGraph;

/// What a target is for. The geometry is the same in all modes.
enum class CorrectionMode {
    Save = 1,    ///< saves and size queries
    Preview = 2, ///< previews and geometry
    Loupe = 3,   ///< the loupe and the picture browser
};

enum class TargetStatusCode {
    Ok = 0,
    Geometry = 1, ///< the lines can't be straightened
};
using TargetStatus = StatusTemplate<TargetStatusCode>;

/// A rendered picture at full resolution, ready to be saved.
using TileImage = Image;

/// One rendering of an agent's picture with its own parameters. Belongs to one thread.
///
/// Scale s means 1/2^s of the full size. Rectangles are given in pixels of the full output.
class Target
{
public:
    ~Target();
    Target(const Target &) = delete;
    Target &operator=(const Target &) = delete;

    const std::string &Name() const;
    CorrectionMode Mode() const;
    const Dictionary &Parameters() const;

    /// Only stores them; what follows from them is worked out when first needed.
    bool SetParameters(const Dictionary &parameters);
    /// Solves the geometry. Does nothing when the parameters that matter are unchanged.
    bool EnsurePrepared(unsigned int scale = 0);
    TargetStatus GetError(unsigned int scale = 0, Progress *progress = nullptr);

    bool ComputeScaledOutputSize(unsigned int scale, Size &size);
    bool ComputeScaledDownOutputRect(unsigned int scale, const Rect &fullRect, Rect &scaledRect);
    /// Fills a buffer of the scaled output size.
    bool ComputeScaledOutputImage(PixelData &pixels, unsigned int scale, Progress *progress);
    /// Fills a buffer of the scaled rectangle's size; the same pixels as in the whole image.
    bool ComputeScaledOutputSubImage(PixelData &pixels, unsigned int scale, const Rect &fullRect,
                                     Progress *progress);

    /// What the engine found out by itself, and the solved geometry, as plain values.
    Dictionary GetOutputParams(unsigned int scale = 0, bool refresh = false);
    /// Null when the parameters carry no geometry.
    static std::unique_ptr<ICoordConverter>
    GetCoordConverterFromOutputParams(const Dictionary &outputParameters);

    /// What a `ThreadGraph` rendered, null before it ran.
    std::shared_ptr<const TileImage> GetOutputImage(unsigned int scale = 0) const;

private:
    friend class Agent;
    struct Data;
    explicit Target(std::unique_ptr<Data> data);
    std::unique_ptr<Data> m_data;
};

/// Renders one picture. Safe to use from several threads; its targets are not.
class Agent
{
public:
    /// Nothing to choose: between renderings only the picture and its reduced levels are kept.
    struct EvictionPolicy
    {
    };
    static EvictionPolicy CreateDefaultAgentEvictionPolicy();

    explicit Agent(ImagePtr image,
                   const EvictionPolicy &policy = CreateDefaultAgentEvictionPolicy());
    ~Agent();
    /// Another one for the same picture, with the same calibration module until either gets
    /// another.
    std::shared_ptr<Agent> Clone() const;
    Agent(const Agent &) = delete;
    Agent &operator=(const Agent &) = delete;

    /// The agent owns the target. Null only when the picture can't be processed at all.
    Target *AddTarget(CorrectionMode mode, const Dictionary &parameters);
    Target *AddTarget(const std::string &name, CorrectionMode mode, const Dictionary &parameters);
    void RemoveTarget(const std::string &name);

    /// Adds the rendering of a target to the graph; when that fails, the message says why.
    bool ScheduleProcess(const std::string &targetName, unsigned int scale, std::string &message,
                         ThreadGraph &graph);
    Dictionary GetOutputParameters(const std::string &targetName, unsigned int scale);

    /// The calibration module that automatic lens correction uses; null for none.
    CalibrationModulePtr GetProfile() const;
    bool SetProfile(CalibrationModulePtr module);
    /// For pictures that have lost the description of their capture.
    bool SetProfileWithImageInfo(CalibrationModulePtr module, const Exif &exif);

private:
    struct Data;
    Agent();
    std::unique_ptr<Data> m_data;
};

/// Renderings that are run together, to their end.
class ThreadGraph
{
public:
    /// Blocks; false when a rendering failed or was cancelled.
    bool Run(Progress *progress);
    bool HasBeenCancelled() const { return m_cancelled; }

private:
    friend class Agent;
    std::vector<std::function<bool(Progress *)>> m_work;
    bool m_cancelled = false;
};

} // namespace Juv

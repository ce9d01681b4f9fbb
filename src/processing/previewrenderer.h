#pragma once

#include "picturestate.h"
#include "rendering.h"
#include "targetcache.h"

#include <QImage>

namespace Processing {

/// A rendered preview, and what it was made from.
struct Preview
{
    QImage image{}; ///< null when cancelled or failed
    QSize pictureSize{};
    QRect area{}; ///< what the image shows, in pixels of the whole picture
    ImageOrientation orientation{};
    unsigned revision = 0;
    Juv::Dictionary outputParameters{}; ///< computed by the engine; only for the corrected view
    int error = NoError;
};

enum class View { Before, After };

/// Renders the opened picture as it is corrected at that moment. For one thread at a time.
class PreviewRenderer
{
public:
    PreviewRenderer(std::shared_ptr<Juv::Agent> agent, const SharedPictureState &state);

    /// The whole picture, just large enough for an overview.
    Preview lowResolution(View view, Juv::Progress &progress);
    /// A region, as sharp as the screen shows it.
    Preview region(View view, const QRect &rect, Juv::Progress &progress);
    /// Every pixel of a corrected region; what lies outside the picture is transparent.
    Preview loupe(const QRect &rect, Juv::Progress &progress);

    /// Call when the agent works differently from now on.
    void forgetTargets() { m_targets.clear(); }

private:
    Juv::Target *target(View view, const PictureState &state);
    Preview render(Juv::Target &target, const PictureState &state, const RenderRequest &request,
                   Juv::Progress &progress);

    const SharedPictureState &m_state;
    TargetCache m_targets;
};

/// The size that low-resolution previews have to cover.
inline constexpr QSize kPreviewArea{1000, 1000};

} // namespace Processing

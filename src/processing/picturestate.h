#pragma once

#include "bridge/imagecategory.h"
#include "bridge/imageorientation.h"
#include "framework/value.h"

#include <mutex>

namespace Processing {

/// All that the previews of the opened picture are made from.
struct PictureState
{
    Juv::Dictionary parameters{}; ///< the corrections, as the user's tools set them
    ImageOrientation orientation{};
    ImageCategory category = ImageCategory::Other;
    ProcessingFlags flags{};
    double displayScale = 1.0;
    unsigned revision = 0; ///< counts the changes that can be seen
};

/// The state as it is now. Renderings take a copy when they start, so that they show the newest.
class SharedPictureState
{
public:
    PictureState copy() const
    {
        const std::lock_guard lock(m_mutex);
        return m_state;
    }
    void set(PictureState state)
    {
        const std::lock_guard lock(m_mutex);
        std::swap(m_state, state); // the old one is deleted without the lock
    }

private:
    mutable std::mutex m_mutex;
    PictureState m_state;
};

} // namespace Processing

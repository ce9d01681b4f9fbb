#pragma once

#include <lcms2.h>

#include <memory>
#include <vector>

namespace Juv {

/// A colour profile as Little CMS works with it.
using LcmsProfile = std::unique_ptr<void, decltype(&cmsCloseProfile)>;

/// Null when the bytes are no profile.
inline LcmsProfile OpenProfile(const std::vector<char> &iccBytes)
{
    return {cmsOpenProfileFromMem(iccBytes.data(), iccBytes.size()), cmsCloseProfile};
}

} // namespace Juv

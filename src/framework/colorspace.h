#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

namespace Juv {

class ColorSpace;
using ColorSpacePtr = std::shared_ptr<const ColorSpace>;

/// An ICC profile that was checked once and can be shared between threads.
class ColorSpace
{
public:
    ColorSpace(const void *iccBytes, size_t length);
    explicit ColorSpace(std::vector<char> iccBytes);

    /// From the profile in a picture file; a grey one becomes RGB with the same tones. Null when it
    /// can't be used.
    static ColorSpacePtr FromPicture(std::vector<char> iccBytes);
    static ColorSpacePtr FromFile(const std::string &iccProfilePath);
    static ColorSpacePtr sRGB();
    static ColorSpacePtr AdobeRGB();

    /// Whether pixels in this space can be converted to others: a readable RGB profile.
    bool IsValidForReadingData() const { return m_valid; }
    /// By its name, as there are many profiles for sRGB.
    bool IsSRgb() const;
    const std::vector<char> &IccBytes() const { return m_iccBytes; }

private:
    std::vector<char> m_iccBytes;
    bool m_valid = false;
};

} // namespace Juv

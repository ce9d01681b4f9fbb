#pragma once

#include <array>
#include <optional>
#include <string_view>

namespace Juv {

/// How far a stored picture is turned clockwise, and how it is mirrored after that. An
/// orientation's number is its place in this list, from 1.
inline constexpr std::array<std::string_view, 8> kOrientationNames{
    "None", "HorizontalFlip",        "180CW", "VerticalFlip", "270CWAndHorizontalFlip",
    "90CW", "90CWAndHorizontalFlip", "270CW",
};

constexpr std::string_view OrientationName(int number)
{
    return kOrientationNames.at(number - 1);
}

constexpr std::optional<int> OrientationNumber(std::string_view name)
{
    for (int number = 1; number <= 8; ++number) {
        if (OrientationName(number) == name)
            return number;
    }
    return {};
}

} // namespace Juv

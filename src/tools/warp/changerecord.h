#pragma once

#include "latticechange.h"

#include <QVariantMap>

#include <optional>

namespace Warp {

struct ChangeRecord
{
    Change change;
    Options options;
};

// An open change as a part of the saved state. Every value has one exact type.

QVariantMap recordOf(const Change &change, const Options &options, QSize picture,
                     Juv::Size gridSize);
/// None when something is missing or has another type, and for a perspective, whose record doesn't
/// say what it did.
std::optional<ChangeRecord> changeFromRecord(const QVariantMap &record);

} // namespace Warp

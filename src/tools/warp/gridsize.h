#pragma once

#include "framework/geometry.h"

#include <QDataStream>
#include <QMetaType>

namespace Warp {

/// How many cells the lattice has. It has one point more each way.
struct GridSize
{
    qint64 rows = 0;
    qint64 columns = 0;

    bool isValid() const { return rows > 0 && columns > 0; }
    bool operator==(const GridSize &) const = default;

    Juv::Size points() const
    {
        return isValid() ? Juv::Size{int(columns) + 1, int(rows) + 1} : Juv::Size{};
    }
    static GridSize ofPoints(Juv::Size points)
    {
        return points.IsEmpty() ? GridSize() : GridSize{points.height - 1, points.width - 1};
    }
    /// Whether each cell of the other is split in four, so that the picture stays as it is bent.
    bool doubles(GridSize other) const
    {
        return rows == 2 * other.rows && columns == 2 * other.columns;
    }
};

inline QDataStream &operator<<(QDataStream &stream, const GridSize &size)
{
    return stream << size.rows << size.columns;
}

inline QDataStream &operator>>(QDataStream &stream, GridSize &size)
{
    return stream >> size.rows >> size.columns;
}

} // namespace Warp

Q_DECLARE_METATYPE(Warp::GridSize)

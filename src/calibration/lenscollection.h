#pragma once

#include "capture.h"

#include <QList>

#include <memory>
#include <vector>

struct lfDatabase;

/// The measured distortion of a lens, converted to one picture of a camera.
struct MeasuredLens
{
    QString name;
    /// k1, k2 ... of d = u (1 + k1 u + k2 u^2 ...), radius 1 at half the picture's diagonal.
    std::vector<double> radial;
    bool isCertain = true; ///< else the user has to decide
};

/// The free collection of lens measurements that the library lensfun reads.
class LensCollection
{
public:
    /// Reading it takes a while.
    LensCollection();
    ~LensCollection();

    /// The lens of the picture, or all that it may be, the likeliest first. None for a picture that
    /// the camera has straightened, as measurements are of what the lens shows.
    QList<MeasuredLens> find(const Capture &capture) const;

private:
    std::unique_ptr<lfDatabase> m_database;
};

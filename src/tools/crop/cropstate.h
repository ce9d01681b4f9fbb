#pragma once

#include "manualcrop.h"

enum class CropType {
    None = 0,
    Automatic = 1, ///< the largest without empty corners
    Manual = 2,
};

namespace Crop {

/// All that the user has decided about the crop. Its ratio and the picture's angle are the
/// engine's.
class State
{
public:
    CropType type() const { return m_type; }
    void setType(const Picture &picture, CropType type);

    /// A crop that equals the automatic one follows later corrections, as that does.
    void dropUntouched(const Picture &picture);
    /// While a tool changes the picture's shape, the crop is automatic.
    void makeWay(const Picture &picture, bool isShapeChanging);
    /// The manual crop is forgotten, too.
    void resetToAutomatic();

    void save(QVariantMap &state) const;
    void restore(const QVariantMap &state);

    ManualCrop manual;
    bool isConstrainedToImage = false;
    double chosenRatio = 0;

private:
    CropType m_type = CropType::Automatic;
    bool m_manualWaits = false; // for the end of a tool
};

} // namespace Crop

#include "cropstate.h"

#include <algorithm>
#include <utility>

namespace Crop {

void State::setType(const Picture &picture, CropType type)
{
    m_manualWaits = false;
    m_type = type;
    if (type != CropType::Manual)
        return;
    // The last crop may be from before it was constrained to the picture.
    if (!manual.isPlaced() || (isConstrainedToImage && !manual.isInPicture(picture)))
        manual.setRect(picture, picture.automaticCrop());
    else if (manual.isRatioNew(picture))
        manual.setRatio(picture, picture.ratio(), isConstrainedToImage);
}

void State::dropUntouched(const Picture &picture)
{
    if (m_type == CropType::Manual && manual.isAutomatic(picture))
        resetToAutomatic();
}

void State::makeWay(const Picture &picture, bool isShapeChanging)
{
    if (isShapeChanging && m_type == CropType::Manual) {
        dropUntouched(picture);
        m_manualWaits = std::exchange(m_type, CropType::Automatic) == CropType::Manual;
    } else if (!isShapeChanging && m_manualWaits) {
        setType(picture, CropType::Manual);
    }
}

void State::resetToAutomatic()
{
    m_type = CropType::Automatic;
    m_manualWaits = false;
    manual.reset();
}

void State::save(QVariantMap &state) const
{
    state.insert("cropType", int(m_type));
    state.insert("constrainToImage", isConstrainedToImage);
    state.insert("chosenRatio", chosenRatio);
    state.insert("manualCropWaits", m_manualWaits);
    manual.save(state);
}

void State::restore(const QVariantMap &state)
{
    m_type = CropType(std::clamp(state["cropType"].toInt(), 0, 2));
    isConstrainedToImage = state["constrainToImage"].toBool();
    chosenRatio = state["chosenRatio"].toDouble();
    m_manualWaits = state["manualCropWaits"].toBool();
    manual.restore(state);
}

} // namespace Crop

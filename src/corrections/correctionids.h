#pragma once

#include <QString>

/// The correction modules.
namespace CorrectionIds {
inline const QString Keystoning = QStringLiteral("Keystoning"); // perspective
inline const QString Horizon = QStringLiteral("Horizon");
inline const QString Crop = QStringLiteral("Crop");
inline const QString Warp = QStringLiteral("Warp");                 // ReShape
inline const QString Anamorphosis = QStringLiteral("Anamorphosis"); // Volume skew
inline const QString TiltShift = QStringLiteral("TiltShift");       // miniature effect
inline const QString Distortion = QStringLiteral("Distortion");
inline const QString None = QStringLiteral("Empty_Correction_ID");
} // namespace CorrectionIds

/// Their given numbers. The side panel shows them in this order.
namespace CorrectionNumbers {
enum {
    Distortion = 0,
    Anamorphosis = 1,
    Keystoning = 3,
    Warp = 4,
    Horizon = 5,
    Crop = 6,
    TiltShift = 7,
};
} // namespace CorrectionNumbers

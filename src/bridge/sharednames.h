#pragma once

#include "utils/productname.h"

// Names that several rooms must spell alike.

/// How the program was started.
namespace ApplicationModes {
inline const QString Standalone = QStringLiteral("Standalone");
inline const QString Lightroom = QStringLiteral("LR");
inline const QString Photoshop = QStringLiteral("PS");
inline const QString Aperture = QStringLiteral("AP");
} // namespace ApplicationModes

/// Settings that tell whether the last run of each mode ended well, and what they hold.
namespace CrashFlags {
inline const QString Standalone = QStringLiteral("appStandaloneCrashFlag");
inline const QString Photoshop = QStringLiteral("appPSCrashFlag");
inline const QString Lightroom = QStringLiteral("appLRCrashFlag");
inline const QString Aperture = QStringLiteral("appAPCrashFlag");

inline const QString Started = QStringLiteral("started");
inline const QString Crashed = QStringLiteral("crashed");
inline const QString Finished = QStringLiteral("finished");
} // namespace CrashFlags

namespace SettingsKeys {
inline const QString SceneBackgroundColor = QStringLiteral("sceneBackgroundColor"); // integer
inline const QString GridOverlaySize = QStringLiteral("gridOverlay.size");
inline const QString ShowImageSize = QStringLiteral("showImageSize"); // truth value
} // namespace SettingsKeys

/// The dynamic property that orders the controls of the side panel for the Tab key.
inline constexpr const char *kSettingsFocusNumber = "settingsFocusNumber";

/// The correction modules.
namespace CorrectionIds {
inline const QString Keystoning = QStringLiteral("Keystoning"); // perspective
inline const QString Horizon = QStringLiteral("Horizon");
inline const QString Crop = QStringLiteral("Crop");
inline const QString Warp = QStringLiteral("Warp");
inline const QString Anamorphosis = QStringLiteral("Anamorphosis");
inline const QString TiltShift = QStringLiteral("TiltShift"); // miniature effect
inline const QString Distortion = QStringLiteral("Distortion");
inline const QString None = QStringLiteral("Empty_Correction_ID");
} // namespace CorrectionIds

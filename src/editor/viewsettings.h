#pragma once

#include <QString>

/// Settings of the views that others offer to change.
namespace SettingsKeys {
inline const QString SceneBackgroundColor = QStringLiteral("sceneBackgroundColor"); // integer
inline const QString GridOverlaySize = QStringLiteral("gridOverlay.size");
inline const QString ShowImageSize = QStringLiteral("showImageSize"); // truth value
} // namespace SettingsKeys

#pragma once

#include <QString>

/// Who the program works for. Settings and other programs know these numbers.
enum class ApplicationMode {
    Undefined = 0,
    Standalone = 1,
    Photoshop = 2,
    Lightroom = 3,
    Aperture = 4,
};

/// The same as settings and other programs spell it.
namespace ApplicationModes {
inline const QString Standalone = QStringLiteral("Standalone");
inline const QString Lightroom = QStringLiteral("LR");
inline const QString Photoshop = QStringLiteral("PS");
inline const QString Aperture = QStringLiteral("AP");
} // namespace ApplicationModes

#pragma once

#include <QString>

/// The host that the program works for, if any. Settings and other programs use these numbers.
enum class ApplicationMode {
    Undefined = 0,
    Standalone = 1,
    Photoshop = 2,
    Lightroom = 3,
    Aperture = 4,
};

/// The names of the modes in settings and other programs.
namespace ApplicationModes {
inline const QString Standalone = QStringLiteral("Standalone");
inline const QString Lightroom = QStringLiteral("LR");
inline const QString Photoshop = QStringLiteral("PS");
inline const QString Aperture = QStringLiteral("AP");
} // namespace ApplicationModes

#pragma once

#include <QString>

/// Without the version.
inline const QString kProductCoreName = QStringLiteral("Juv Orthane");
/// As users see it, and as the folders of their settings and data are named.
inline const QString kProductName = QStringLiteral("Juv Orthane 5");
/// Four numbers, of which the last is the build's.
QString productVersion();

#pragma once

#include <QString>

/// As users see it, and as their settings and data are filed under.
inline const QString kProductName = QStringLiteral("Juv Orthane 5");

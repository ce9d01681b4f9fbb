#pragma once

#include <QColor>

namespace Colors {
/// What the user chose or works with; the style sheets use it alike.
inline const QColor Accent{0x8c, 0xbc, 0xda};
} // namespace Colors

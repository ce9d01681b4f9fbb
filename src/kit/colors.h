#pragma once

#include <QColor>

namespace Colors {
/// Marks what is selected or active. The style sheets use the same colour.
inline const QColor Accent{0x8c, 0xbc, 0xda};
} // namespace Colors

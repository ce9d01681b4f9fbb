#pragma once

#include <QSize>
#include <QString>

namespace JUV_NAMESPACE {

/// "6000 x 4000 px", in the unit that the user prefers.
QString sizeToString(QSize size);
/// "1.5MB"
QString fileSizeToString(qint64 bytes);

} // namespace JUV_NAMESPACE

#pragma once

#include "utils/productname.h"

namespace IPC {

// The ends of the link.
inline const QString kMainProgramId = kProductName;
inline const QString kSaverId = QStringLiteral("ImageSaverDaemon");

} // namespace IPC

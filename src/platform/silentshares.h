#pragma once

#include <QString>

#include <functional>

// Shares in a network may stop responding. Whoever touches one then waits until it is back.

/// May take a second. Whether this thread may touch what lies at the path: the interface's thread
/// may not touch a share that keeps silent, others may.
bool mayTouch(const QString &path);

/// May take a second. Whether the path lies on a share that keeps silent. Local disks never do. A
/// share gets that second only once: as long as it keeps silent, the result is known.
bool isSilent(const QString &path);
/// The same for all shares that are mounted.
bool isAnyShareSilent();

/// Returns when the share on which the path lies has answered, however late; maybe never. Not for
/// the interface's thread.
void awaitShare(const QString &path);
/// Whether a share answers within a second. `ask` accesses it, and returns when it has answered.
bool isAnswering(const QString &share, const std::function<void()> &ask);

/// May take a second. Whether there is a folder that this thread may touch.
bool isFolder(const QString &path);

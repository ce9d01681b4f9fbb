#pragma once

#include <QString>

#include <functional>

/// Whether this thread may touch what lies at the path. Whoever touches a share that keeps silent,
/// as in a network that is gone, waits until it is back. So the interface's thread may not; others
/// may.
bool mayTouch(const QString &path);

/// Whether the path lies on a share that keeps silent. Own disks are known to answer. A share gets
/// a moment for it, but only once: as long as it keeps silent, that is known, too.
bool isSilent(const QString &path);
/// The same for all shares that are mounted.
bool isAnyShareSilent();

/// Returns when the share on which the path lies has answered, however late; maybe never. Not for
/// the interface's thread.
void awaitShare(const QString &path);
/// Whether a share answers within a moment, with a question that ends when it has.
bool isAnswering(const QString &share, const std::function<void()> &ask);

/// Whether there is a folder. None where this thread may not touch it.
bool isFolder(const QString &path);

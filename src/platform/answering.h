#pragma once

#include <QString>

#include <functional>

/// False while the path lies on a share that keeps silent, as in a network that is gone. Whoever
/// touches anything there waits until it is back, so the interface's thread asks first.
///
/// Own disks are known to answer. A share gets a moment for it, but only once: as long as it keeps
/// silent, that is known, too. Other threads may wait, and are always told true.
bool isAnswering(const QString &path);
/// The opposite, for any thread.
bool isSilent(const QString &path);
/// For a share, with a question that ends when it has answered.
bool isAnswering(const QString &share, const std::function<void()> &ask);

/// Whether there is a folder. None on a share that keeps silent.
bool isFolder(const QString &path);

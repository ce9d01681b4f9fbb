#pragma once

#include <QHash>
#include <QThreadPool>

#include <chrono>
#include <functional>
#include <future>

namespace Processing {

/// Writes files to shares, any of which may hang until its share is back.
class ShareWrites
{
public:
    ShareWrites();

    /// False when the work takes longer than the patience; then it goes on. Writes to the same path
    /// keep their order: an old picture must not replace a newer one.
    bool write(const QString &path, std::function<void()> work, std::chrono::milliseconds patience);

private:
    QHash<QString, std::shared_future<void>> m_last; // by path
    QThreadPool m_threads;
};

} // namespace Processing

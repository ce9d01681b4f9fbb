#pragma once

#include <QtGlobal>

#include <functional>
#include <memory>

/// A part of the memory that all thumbnails in the making share. The destructor gives it back.
class MemoryShare
{
public:
    /// Waits until there is room for so many bytes. Null when there never will be, or when
    /// cancelled.
    static std::unique_ptr<MemoryShare> take(qint64 bytes,
                                             const std::function<bool()> &isCancelled);
    ~MemoryShare();
    MemoryShare(const MemoryShare &) = delete;
    MemoryShare &operator=(const MemoryShare &) = delete;

private:
    explicit MemoryShare(qint64 bytes) : m_bytes(bytes) {}

    const qint64 m_bytes;
};

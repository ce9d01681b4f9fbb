#include "memorybudget.h"

#include "framework/memory.h"

#include <condition_variable>
#include <mutex>

namespace {

/// The part of the budget that is in use.
struct Taken
{
    std::mutex mutex; // guards what follows
    qint64 bytes = 0;
    std::condition_variable changed;
};

Taken &taken()
{
    static Taken s_taken;
    return s_taken;
}

} // namespace

std::unique_ptr<MemoryShare> MemoryShare::take(qint64 bytes,
                                               const std::function<bool()> &isCancelled)
{
    constexpr std::chrono::milliseconds kPause(50); // between checks for cancellation
    Taken &all = taken();
    while (!isCancelled()) {
        const qint64 free = Juv::FreeMemory();
        std::unique_lock lock(all.mutex);
        // One large picture may take much for a moment, but not several together. The rest is for
        // the window, the opened picture and other programs.
        const qint64 budget = all.bytes == 0 ? free / 2 : free / 4;
        if (all.bytes + bytes <= budget) {
            all.bytes += bytes;
            return std::unique_ptr<MemoryShare>(new MemoryShare(bytes));
        }
        if (all.bytes == 0)
            return nullptr;
        all.changed.wait_for(lock, kPause);
    }
    return nullptr;
}

MemoryShare::~MemoryShare()
{
    Taken &all = taken();
    const std::lock_guard lock(all.mutex);
    all.bytes -= m_bytes;
    all.changed.notify_all();
}

#include "memorybudget.h"

#include "framework/memory.h"

#include <condition_variable>
#include <mutex>

namespace {

std::mutex s_mutex; // guards what follows
qint64 s_taken = 0; // bytes of the budget that are in use
std::condition_variable s_changed;

} // namespace

std::unique_ptr<MemoryShare> MemoryShare::take(qint64 bytes,
                                               const std::function<bool()> &isCancelled)
{
    constexpr std::chrono::milliseconds kPause(50); // between checks for cancellation
    while (!isCancelled()) {
        const qint64 free = Juv::FreeMemory();
        std::unique_lock lock(s_mutex);
        // One large picture may take much for a moment, but not several together. The rest is for
        // the window, the opened picture and other programs.
        const qint64 budget = s_taken == 0 ? free / 2 : free / 4;
        if (s_taken + bytes <= budget) {
            s_taken += bytes;
            return std::unique_ptr<MemoryShare>(new MemoryShare(bytes));
        }
        if (s_taken == 0)
            return nullptr;
        s_changed.wait_for(lock, kPause);
    }
    return nullptr;
}

MemoryShare::~MemoryShare()
{
    const std::lock_guard lock(s_mutex);
    s_taken -= m_bytes;
    s_changed.notify_all();
}

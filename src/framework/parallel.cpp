#include "parallel.h"

#include <opencv2/core/utility.hpp>

#include <atomic>
#include <chrono>
#include <exception>
#include <mutex>
#include <thread>

namespace Juv {

bool RunInParallel(int count, const std::function<void(int)> &piece, Progress *progress,
                   double share)
{
    std::atomic<bool> stopped = false;
    std::mutex mutex;
    std::exception_ptr failure;
    const auto run = [&](const cv::Range &pieces) {
        for (int i = pieces.start; i < pieces.end && !stopped; ++i) {
            try {
                if (progress && progress->TestCancel()) {
                    stopped = true;
                    return;
                }
                piece(i);
                if (progress && share > 0)
                    progress->AddCurrentProgress(share / count);
            } catch (...) {
                const std::lock_guard lock(mutex);
                failure = std::current_exception();
                stopped = true;
            }
        }
    };
    if (count > 0)
        cv::parallel_for_({0, count}, run, count);
    if (failure)
        std::rethrow_exception(failure);
    return !stopped;
}

void StartWorkers()
{
    using namespace std::chrono;
    const int count = cv::getNumThreads();
    const auto end = steady_clock::now() + milliseconds(100);
    std::atomic<int> started = 0;
    // Each piece holds its thread until all threads have started.
    const auto waitForAll = [&](const cv::Range &) {
        for (++started; started < count && steady_clock::now() < end;)
            std::this_thread::sleep_for(microseconds(100));
    };
    cv::parallel_for_({0, count}, waitForAll, count);
}

} // namespace Juv

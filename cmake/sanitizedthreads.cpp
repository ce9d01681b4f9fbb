// Belongs to builds with the thread sanitizer only.

#include <opencv2/core/parallel/parallel_backend.hpp>

#include <thread>
#include <vector>

namespace {

constexpr int kThreads = 4;

/// Runs OpenCV's loops on threads that the sanitizer can follow. It doesn't see how those of OpenCV
/// wait for each other, and would take all that they share for a race.
class SanitizedThreads : public cv::parallel::ParallelForAPI
{
public:
    void parallel_for(int count, FN_parallel_for_body_cb_t piece, void *data) override
    {
        // Without a counter in common, which would hide races by putting the pieces in order.
        std::vector<std::jthread> threads;
        for (int first = 0; first < kThreads; ++first) {
            threads.emplace_back([=] {
                for (int i = first; i < count; i += kThreads)
                    piece(i, i + 1, data);
            });
        }
    }
    int getThreadNum() const override { return 0; }
    int getNumThreads() const override { return kThreads; }
    int setNumThreads(int) override { return kThreads; }
    const char *getName() const override { return "SanitizedThreads"; }
};

[[maybe_unused]] const bool s_isUsed = [] {
    cv::parallel::setParallelForBackend(std::make_shared<SanitizedThreads>());
    return true;
}();

} // namespace

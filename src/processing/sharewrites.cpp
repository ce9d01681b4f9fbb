#include "sharewrites.h"

#include "basetask.h"

#include <utility>

namespace Processing {

ShareWrites::ShareWrites()
{
    m_threads.setMaxThreadCount(100); // most may hang
}

bool ShareWrites::write(const QString &path, std::function<void()> work,
                        std::chrono::milliseconds patience)
{
    const auto end = std::make_shared<std::promise<void>>();
    const std::shared_future<void> done = end->get_future().share();
    const std::shared_future<void> before = std::exchange(m_last[path], done);
    m_threads.start([=, work = std::move(work)]() mutable {
        if (before.valid())
            before.wait();
        runGuarded("ShareWrites", work);
        work = {}; // releases all that it holds
        end->set_value();
    });
    return done.wait_for(patience) == std::future_status::ready;
}

} // namespace Processing

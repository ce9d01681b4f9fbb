#pragma once

#include "filewriting.h"
#include "processenginejob.h"
#include "sharewrites.h"

#include <QHash>

#include <chrono>
#include <deque>
#include <functional>
#include <memory>

namespace Processing {

class Mailbox;
class PendingResult;

/// Renders corrected pictures at full size, one after the other. Each order is carried out,
/// whatever happens to the opened picture meanwhile, and its result arrives through the mailbox.
///
/// A share that keeps silent for longer than the patience counts as a failure, and nothing is
/// replaced there later. When replacing has begun already, the result is `Unanswered`, and the real
/// one arrives late, if ever. All other orders have exactly one result.
class SaveOrders
{
public:
    SaveOrders(Mailbox &mailbox, std::chrono::milliseconds patience)
        : m_mailbox(mailbox), m_patience(patience)
    {
    }
    /// Waits for the files.
    ~SaveOrders();

    /// The order waits until `mayBegin` returns true, and so do all that come after it.
    void saveToFile(SaveOrder order, FileOptions options,
                    std::function<void(const SaveResult &, bool isLate)> done,
                    std::function<bool()> mayBegin = {});
    /// Call it when a waiting order may begin now.
    void startWaitingOrders();
    /// Gives up all files, except one that is being replaced already.
    void cancel() const;
    void renderPixels(SaveOrder order, std::function<void(const RenderedPicture &)> done);

    /// Whether any order has no result yet. Late ones don't count.
    bool isActive() const { return !m_open.isEmpty(); }
    /// Waits for these results. Events are handled meanwhile, but no user input.
    void wait();

private:
    struct Waiting
    {
        std::unique_ptr<CBaseTask> task;
        std::function<bool()> mayBegin;
    };
    using Work = std::function<void(const std::shared_ptr<PendingResult> &, Juv::Progress &)>;
    void add(std::function<void(const SaveResult &, bool isLate)> done, Work work,
             std::function<bool()> mayBegin = {});

    Mailbox &m_mailbox;
    const std::chrono::milliseconds m_patience;
    QHash<int, std::weak_ptr<PendingResult>> m_open; // by number: orders without any result
    int m_count = 0;
    std::deque<Waiting> m_waiting;
    ShareWrites m_shareWrites; // for the pool's thread
    CProcessEngineJob m_job;
};

} // namespace Processing

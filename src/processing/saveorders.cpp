#include "saveorders.h"

#include "mailbox.h"
#include "platform/silentshares.h"
#include "platform/volumes.h"
#include "utils/background.h"
#include "utils/waiting.h"

#include <QTimer>

#include <atomic>

namespace Processing {

// Delivers a result when it is destroyed, at the latest, so that every task has one.
class PendingResult
{
public:
    using Done = std::function<void(const SaveResult &)>;

    PendingResult(Mailbox &mailbox, Done done) : m_mailbox(mailbox), m_done(std::move(done)) {}
    ~PendingResult() { give(result); }
    PendingResult(const PendingResult &) = delete;
    PendingResult &operator=(const PendingResult &) = delete;

    /// Only the first one counts.
    void give(const SaveResult &given)
    {
        if (!m_isGiven.exchange(true))
            report(given);
    }
    /// A preliminary result: another one may follow.
    void report(const SaveResult &given)
    {
        m_mailbox.post([done = m_done, given] { done(given); });
    }

    SaveResult result;
    Juv::Progress writing; // of the file; it can be cancelled until it replaces the old one

private:
    Mailbox &m_mailbox;
    const Done m_done;
    std::atomic<bool> m_isGiven = false;
};

namespace {

constexpr unsigned kTaskType = 602; // after all previews

void giveUp(PendingResult &pending)
{
    constexpr const char *kReason = "The share keeps silent.";
    pending.writing.Cancel();
    if (pending.writing.TestCancel())
        pending.give({{Juv::ImageStatusCode::CannotWrite, kReason}});
    else // the old file is being replaced, and nobody knows yet how that ends
        pending.report({{Juv::ImageStatusCode::Unanswered, kReason}});
}

/// Not at once: the share may be waking up, or answer late as it is busy with this very file. So it
/// must leave a question unanswered for the whole patience. As long as the `PendingResult` exists,
/// a thread is writing.
void giveUpWhenSilent(Mailbox &mailbox, const QString &path, std::chrono::milliseconds patience,
                      const std::weak_ptr<PendingResult> &pending)
{
    const auto hasAnswered = std::make_shared<std::atomic<bool>>(false);
    backgroundThreads()->start([=] {
        awaitShare(path);
        *hasAnswered = true;
    });
    QTimer::singleShot(patience, &mailbox, [=, &mailbox] {
        const auto open = pending.lock();
        if (open && *hasAnswered)
            giveUpWhenSilent(mailbox, path, patience, pending);
        else if (open)
            giveUp(*open);
    });
}

} // namespace

SaveOrders::~SaveOrders()
{
    startWaitingOrders();
    CGlobalTasksPool::instance().waitForJob(&m_job);
}

void SaveOrders::saveToFile(SaveOrder order, FileOptions options,
                            std::function<void(const SaveResult &, bool isLate)> done,
                            std::function<bool()> mayBegin)
{
    const auto save = [=, this](const std::shared_ptr<PendingResult> &pending,
                                Juv::Progress &progress) {
        const RenderedPicture rendered = renderFor(options, order, progress);
        const auto write = [=] {
            pending->result = writeFile(order, options, rendered, pending->writing);
        };
        if (shareOf(options.path).isEmpty())
            write();
        else if (!m_shareWrites.write(options.path, write, std::chrono::seconds(3)))
            m_mailbox.post([this, path = options.path, open = std::weak_ptr(pending)] {
                giveUpWhenSilent(m_mailbox, path, m_patience, open);
            });
    };
    add(std::move(done), save, std::move(mayBegin));
}

void SaveOrders::startWaitingOrders()
{
    while (!m_waiting.empty() && (!m_waiting.front().mayBegin || m_waiting.front().mayBegin())) {
        m_job.addTask(std::move(m_waiting.front().task));
        m_waiting.pop_front();
    }
}

void SaveOrders::cancel() const
{
    for (const auto &open : m_open) {
        if (const auto pending = open.lock())
            pending->writing.Cancel();
    }
}

void SaveOrders::renderPixels(SaveOrder order, std::function<void(const RenderedPicture &)> done)
{
    const auto rendered = std::make_shared<RenderedPicture>();
    const auto render = [=](const std::shared_ptr<PendingResult> &, Juv::Progress &progress) {
        *rendered = renderFull(order, order.picture->image()->SampleType(), progress);
    };
    add([=](const SaveResult &, bool) { done(*rendered); }, render);
}

void SaveOrders::wait()
{
    waitNonBlocking([this] { return !isActive(); }, true);
}

void SaveOrders::add(std::function<void(const SaveResult &, bool isLate)> done, Work work,
                     std::function<bool()> mayBegin)
{
    const int number = ++m_count;
    auto pending = std::make_shared<PendingResult>(m_mailbox, [=, this](const SaveResult &result) {
        const bool isLate = !m_open.remove(number);
        done(result, isLate);
    });
    m_open.insert(number, pending);
    // The id is unique: a second save never takes the place of a first one.
    auto task = std::make_unique<FunctionTask>(
        "SaveTaskId" + QString::number(number), kTaskType,
        [pending = std::move(pending), work](Juv::Progress &progress) { work(pending, progress); });
    m_waiting.push_back({std::move(task), std::move(mayBegin)});
    startWaitingOrders();
}

} // namespace Processing

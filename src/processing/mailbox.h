#pragma once

#include <QObject>

#include <deque>
#include <functional>
#include <mutex>

namespace Processing {

/// Takes messages from other threads and runs them, in their order, on the thread that owns it.
class Mailbox : public QObject
{
    Q_OBJECT

public:
    using Message = std::function<void()>;

    Mailbox();

    /// Safe on every thread.
    void post(Message message);
    /// Runs what has come so far, instead of waiting for the event loop.
    void deliver();

signals:
    void posted();

private:
    std::mutex m_mutex;
    std::deque<Message> m_messages;
};

} // namespace Processing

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

    /// Thread-safe.
    void post(Message message);
    /// Whether all messages have been run.
    bool isEmpty() const;

signals:
    void posted();

private:
    void deliver();

    mutable std::mutex m_mutex;
    std::deque<Message> m_messages;
};

} // namespace Processing

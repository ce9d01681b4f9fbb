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

signals:
    void posted();

private:
    void deliver();

    std::mutex m_mutex;
    std::deque<Message> m_messages;
};

} // namespace Processing

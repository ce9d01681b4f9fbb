#include "mailbox.h"

namespace Processing {

Mailbox::Mailbox()
{
    connect(this, &Mailbox::posted, this, &Mailbox::deliver, Qt::QueuedConnection);
}

void Mailbox::post(Message message)
{
    {
        const std::lock_guard lock(m_mutex);
        m_messages.push_back(std::move(message));
    }
    emit posted();
}

bool Mailbox::isEmpty() const
{
    const std::lock_guard lock(m_mutex);
    return m_messages.empty();
}

void Mailbox::deliver()
{
    while (true) {
        Message message;
        {
            const std::lock_guard lock(m_mutex);
            if (m_messages.empty())
                return;
            message = std::move(m_messages.front());
            m_messages.pop_front();
        }
        message(); // may handle events and come here again
    }
}

} // namespace Processing

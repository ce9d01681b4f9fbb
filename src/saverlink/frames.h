#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

namespace IPC {

struct Message
{
    QString sender;
    QByteArray payload; ///< empty when the frame made no sense
};

/// The bytes that a message travels as: their number, then the sender and the payload.
QByteArray toFrame(const Message &message);

/// Puts messages together again, from bytes as they arrive.
class FrameReader
{
public:
    void append(const QByteArray &bytes) { m_bytes += bytes; }
    /// None until a whole message is there.
    std::optional<Message> takeMessage();
    /// Whether a length came that no sender writes. Nothing that follows can be understood.
    bool isBroken() const { return m_broken; }

private:
    QByteArray m_bytes;
    bool m_broken = false;
};

} // namespace IPC

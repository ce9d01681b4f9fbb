#include "frames.h"

#include "utils/log.h"

#include <QDataStream>
#include <QIODevice>
#include <QtEndian>

namespace IPC {

namespace {

constexpr qint32 kUnusualLength = 10 << 20;
constexpr qint32 kMaximumLength = 64 << 20;
constexpr auto kStreamVersion = QDataStream::Qt_5_6;

} // namespace

QByteArray toFrame(const Message &message)
{
    QByteArray body;
    QDataStream stream(&body, QIODevice::WriteOnly);
    stream.setVersion(kStreamVersion);
    stream << message.sender << message.payload;
    CHECK("IPC::toFrame", body.size() < kUnusualLength);

    QByteArray length(sizeof(qint32), Qt::Uninitialized);
    qToLittleEndian(qint32(body.size()), length.data());
    return length + body;
}

std::optional<Message> FrameReader::takeMessage()
{
    qint32 length = 0;
    while (length == 0) { // empty frames are skipped
        if (m_broken || m_bytes.size() < qsizetype(sizeof(length)))
            return {};
        length = qFromLittleEndian<qint32>(m_bytes.constData());
        if (length == 0)
            m_bytes.remove(0, sizeof(length));
    }
    m_broken = length < 0 || length > kMaximumLength;
    if (m_broken || m_bytes.size() - qsizetype(sizeof(length)) < length)
        return {};
    CHECK("IPC::FrameReader::takeMessage", length < kUnusualLength);

    const QByteArray body = m_bytes.mid(sizeof(length), length);
    m_bytes.remove(0, sizeof(length) + length);
    QDataStream stream(body);
    stream.setVersion(kStreamVersion);
    Message message;
    stream >> message.sender >> message.payload;
    return message;
}

} // namespace IPC

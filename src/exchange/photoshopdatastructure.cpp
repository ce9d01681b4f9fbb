#include "photoshopdatastructure.h"

#include "utils/log.h"

#include <QDataStream>
#include <QFile>
#include <QSaveFile>
#include <QtEndian>

#include <cerrno>
#include <csignal>
#include <optional>

namespace JUV_NAMESPACE {

namespace {

// How values are marked in the file.
enum Type : qint32 {
    Int = 1,
    FourBytes = 2,
    EightBytes = 3,
    UnsignedLong = 4,
    Bytes = 5,
    Bool = 6,
    String = 7,
};

/// 0 for types whose length stands before the value.
int fixedSize(qint32 type)
{
    switch (type) {
    case Int:
    case FourBytes:
        return 4;
    case EightBytes:
    case UnsignedLong:
        return 8;
    case Bool:
        return 1;
    default:
        return 0;
    }
}

template <typename T>
QByteArray packed(T value)
{
    value = qToLittleEndian(value);
    return QByteArray(reinterpret_cast<const char *>(&value), sizeof value);
}

/// So many bytes. When there are fewer, the stream isn't `Ok` any more, and nothing is read.
QByteArray take(QDataStream &stream, quint64 size)
{
    if (size > quint64(stream.device()->bytesAvailable()))
        stream.setStatus(QDataStream::ReadPastEnd);
    return stream.status() == QDataStream::Ok ? stream.device()->read(qint64(size)) : QByteArray();
}

/// A length, then so many bytes.
QByteArray takeSized(QDataStream &stream)
{
    qint32 mark = 0;
    quint64 size = 0;
    stream >> mark >> size;
    if (mark != UnsignedLong)
        stream.setStatus(QDataStream::ReadCorruptData);
    return take(stream, size);
}

QByteArray sizedRecord(const QByteArray &bytes)
{
    return packed<qint32>(UnsignedLong) + packed(quint64(bytes.size())) + bytes;
}

bool saveFile(const QString &path, const char *data, qint64 size)
{
    QSaveFile file(path);
    // On a full disk, Qt 6.4 would commit a file that lacks its end.
    return file.open(QIODevice::WriteOnly) && file.write(data, size) == size && file.flush() &&
           file.commit();
}

/// Nothing for sizes that make no picture, or none that fits into memory.
std::optional<qint64> byteCount(int width, int height, int depth)
{
    qint64 samples = 0;
    if (width < 1 || height < 1 || (depth != 8 && depth != 16) ||
        qMulOverflow(qint64(width) * height, qint64(3 * depth / 8), &samples))
        return {};
    return samples;
}

} // namespace

bool PhotoshopDataStructure::read()
{
    QFile file(m_filePath);
    if (m_filePath.isEmpty() || !file.open(QIODevice::ReadOnly))
        return false;
    m_values.clear();
    QDataStream stream(file.readAll());
    stream.setByteOrder(QDataStream::LittleEndian);
    qint32 mark = 0;
    quint64 left = 0;
    stream >> mark >> left;
    for (; left > 0 && stream.status() == QDataStream::Ok; --left) {
        qint32 type = 0;
        stream >> type;
        if (type != String)
            continue;
        const QByteArray key = takeSized(stream);
        if (key.isEmpty())
            continue;
        stream >> type;
        if (type < Int || type > String)
            continue;
        const int size = fixedSize(type);
        m_values[key] = {type, size > 0 ? take(stream, size) : takeSized(stream)};
    }
    return mark == UnsignedLong && stream.status() == QDataStream::Ok;
}

PhotoshopDataStructure::Pixels PhotoshopDataStructure::readPixels() const
{
    Pixels pixels{nullptr, intValue("width"), intValue("height"), intValue("depth")};
    const auto size = byteCount(pixels.width, pixels.height, pixels.depth);
    QFile file(imageFilePath());
    if (!size || !file.open(QIODevice::ReadOnly) || file.size() != *size)
        return {};
    const std::shared_ptr<char> samples(static_cast<char *>(std::malloc(*size)), std::free);
    if (samples && file.read(samples.get(), *size) == *size)
        pixels.samples = samples;
    return pixels;
}

bool PhotoshopDataStructure::writeAnswer(const void *samples, int width, int height, int depth)
{
    const auto size = byteCount(width, height, depth);
    // The pixels first, as the exit code promises them to the host.
    if (samples && size && saveFile(imageFilePath(), static_cast<const char *>(samples), *size)) {
        setIntValue("width", width);
        setIntValue("height", height);
        setIntValue("depth", depth);
        if (writeAnswer(Saved))
            return true;
    }
    writeAnswer(Failed);
    return false;
}

bool PhotoshopDataStructure::writeAnswer(ExitCode code)
{
    setIntValue("exitCode", code);
    return CHECK("PhotoshopDataStructure::writeAnswer", writeValues(), m_filePath);
}

bool PhotoshopDataStructure::writeValues() const
{
    QByteArray bytes = packed<qint32>(UnsignedLong) + packed(quint64(m_values.size()));
    for (auto value = m_values.cbegin(); value != m_values.cend(); ++value) {
        bytes += packed<qint32>(String) + sizedRecord(value.key()) + packed(value->type);
        bytes += fixedSize(value->type) > 0 ? value->payload : sizedRecord(value->payload);
    }
    return saveFile(m_filePath, bytes.constData(), bytes.size());
}

int PhotoshopDataStructure::intValue(const QByteArray &key, int absent) const
{
    const DataVariant value = m_values.value(key);
    return value.type == Int ? qFromLittleEndian<qint32>(value.payload.constData()) : absent;
}

QByteArray PhotoshopDataStructure::stringValue(const QByteArray &key) const
{
    const DataVariant value = m_values.value(key);
    return value.type == String ? value.payload : QByteArray();
}

QByteArray PhotoshopDataStructure::bytesValue(const QByteArray &key) const
{
    const DataVariant value = m_values.value(key);
    return value.type == Bytes ? value.payload : QByteArray();
}

void PhotoshopDataStructure::setIntValue(const QByteArray &key, int value)
{
    m_values[key] = {Int, packed<qint32>(value)};
}

bool PhotoshopDataStructure::isServerProcessRunning() const
{
    const DataVariant value = m_values.value("serverPID");
    if (value.type != UnsignedLong && value.type != EightBytes)
        return false;
    const auto id = qFromLittleEndian<quint64>(value.payload.constData());
    if (id == 0 || id > quint64(std::numeric_limits<pid_t>::max()))
        return false;
    if (kill(pid_t(id), 0) != 0 && errno != EPERM)
        return false;
    QFile status(QStringLiteral("/proc/%1/stat").arg(id));
    if (!status.open(QIODevice::ReadOnly))
        return false;
    const QByteArray line = status.readAll();
    return line.mid(line.lastIndexOf(')') + 2, 1) != "Z"; // ended, but its parent hasn't noticed
}

} // namespace JUV_NAMESPACE

#include "streams.h"

#include "descriptor.h"

#include <cstdlib>
#include <new>

namespace Juv {

static File openFile(const std::string &path, int flags, const char *mode)
{
    constexpr size_t kBufferBytes = 256 << 10;
    Descriptor descriptor(path, flags);
    File file(descriptor.IsOpen() ? fdopen(descriptor, mode) : nullptr,
              {std::make_unique<char[]>(kBufferBytes)});
    if (file) {
        descriptor.Release();
        std::setvbuf(file.get(), file.get_deleter().buffer.get(), _IOFBF, kBufferBytes);
    }
    return file;
}

File OpenForReading(const std::string &path)
{
    return openFile(path, O_RDONLY, "rb");
}

File OpenForWriting(const std::string &path)
{
    return openFile(path, O_WRONLY | O_TRUNC, "wb");
}

MemoryFile::MemoryFile() : m_stream(open_memstream(&m_bytes, &m_length))
{
    if (!m_stream)
        throw std::bad_alloc();
}

MemoryFile::~MemoryFile()
{
    m_stream.reset();
    std::free(m_bytes);
}

std::span<uint8_t> MemoryFile::Finish()
{
    if (std::fclose(m_stream.release()) != 0)
        throw std::bad_alloc();
    return {reinterpret_cast<uint8_t *>(m_bytes), m_length};
}

} // namespace Juv

#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>
#include <span>
#include <string>

namespace Juv {

// Files as codecs read and write them.

struct FileCloser
{
    void operator()(std::FILE *file) const { std::fclose(file); }

    std::unique_ptr<char[]> buffer; ///< must outlive the open file
};
using File = std::unique_ptr<std::FILE, FileCloser>;

/// Null on failure, and for all but regular files. Reads in large pieces, as codecs ask for small
/// ones.
File OpenForReading(const std::string &path);
/// The same, for an existing file, which is emptied.
File OpenForWriting(const std::string &path);

/// A file in memory, for code that can only write to files.
class MemoryFile
{
public:
    MemoryFile();
    ~MemoryFile();
    MemoryFile(const MemoryFile &) = delete;
    MemoryFile &operator=(const MemoryFile &) = delete;

    std::FILE *Stream() { return m_stream.get(); }
    /// Ends the writing. The bytes live as long as this object.
    std::span<uint8_t> Finish();

private:
    char *m_bytes = nullptr;
    size_t m_length = 0;
    File m_stream;
};

} // namespace Juv

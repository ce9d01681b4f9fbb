#pragma once

#include <string>

#include <fcntl.h>

namespace Juv {

/// An open file, by its descriptor. Opens nothing but regular files, and never blocks at a pipe.
class Descriptor
{
public:
    explicit Descriptor(const std::string &path, int flags = O_RDONLY, mode_t mode = 0);
    /// Takes ownership of a file that is open already.
    explicit Descriptor(int number) : m_number(number) {}
    ~Descriptor();
    Descriptor(const Descriptor &) = delete;
    Descriptor &operator=(const Descriptor &) = delete;

    operator int() const { return m_number; }
    bool IsOpen() const { return m_number >= 0; }
    /// Passes the ownership to the caller.
    int Release();
    /// Throws, as some disks report only now that they are full.
    void Close();

private:
    int m_number;
};

/// A path to the open file, even when another file has its name by now.
std::string PathOf(int file);

/// Gives an open file the owner, the rights and the attributes of another one, such as access lists
/// and the tags of file managers, as far as user and disk allow.
void TakeRightsOf(const std::string &path, int file);

/// Throws an `ImageError` with the reason that the system gives.
[[noreturn]] void FailToWrite();

} // namespace Juv

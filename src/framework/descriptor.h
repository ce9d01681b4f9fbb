#pragma once

#include <string>

#include <fcntl.h>

namespace Juv {

/// An open file, by the number that the system gives it. Opens nothing but regular files, and never
/// waits for whoever may write to a pipe.
class Descriptor
{
public:
    explicit Descriptor(const std::string &path, int flags = O_RDONLY, mode_t mode = 0);
    /// Takes over what somebody else has opened.
    explicit Descriptor(int number) : m_number(number) {}
    ~Descriptor();
    Descriptor(const Descriptor &) = delete;
    Descriptor &operator=(const Descriptor &) = delete;

    operator int() const { return m_number; }
    bool IsOpen() const { return m_number >= 0; }
    /// Gives the open file to the caller.
    int Release();
    /// Throws, for some disks tell only now that they are full.
    void Close();

private:
    int m_number;
};

/// Leads to an open file, whatever has its name meanwhile.
std::string PathOf(int file);

/// Throws an `ImageError` with the reason that the system gives.
[[noreturn]] void FailToWrite();

} // namespace Juv

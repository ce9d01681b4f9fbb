#pragma once

#include <cstddef>

namespace Juv {

/// While it lives, its thread reads zeros where a file that is mapped into memory has lost its
/// pages, as others shorten it or its disk is pulled out. That would end the program otherwise.
///
/// A thread has one at a time.
class MappedPages
{
public:
    MappedPages(const void *start, size_t bytes);
    ~MappedPages();
    MappedPages(const MappedPages &) = delete;
    MappedPages &operator=(const MappedPages &) = delete;
};

} // namespace Juv

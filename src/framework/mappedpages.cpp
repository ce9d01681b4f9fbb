#include "mappedpages.h"

#include <csignal>
#include <cstdint>
#include <mutex>

#include <sys/mman.h>
#include <unistd.h>

namespace Juv {

namespace {

struct Range
{
    uintptr_t start = 0;
    size_t bytes = 0;
};
constinit thread_local Range t_mapped;

const size_t s_pageBytes = size_t(sysconf(_SC_PAGESIZE));
struct sigaction s_former;

bool isMapped(uintptr_t address)
{
    return address - t_mapped.start < t_mapped.bytes;
}

bool replaceByZeros(uintptr_t address)
{
    void *const page = reinterpret_cast<void *>(address - address % s_pageBytes);
    return mmap(page, s_pageBytes, PROT_READ, MAP_FIXED | MAP_PRIVATE | MAP_ANONYMOUS, -1, 0) ==
           page;
}

void onBusError(int signal, siginfo_t *info, void *)
{
    const auto address = uintptr_t(info->si_addr);
    if (isMapped(address) && replaceByZeros(address))
        return;
    sigaction(signal, &s_former, nullptr);
    raise(signal); // a real fault
}

void handleBusErrors()
{
    struct sigaction action = {};
    action.sa_sigaction = onBusError;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    sigaction(SIGBUS, &action, &s_former);
}

} // namespace

MappedPages::MappedPages(const void *start, size_t bytes)
{
    static std::once_flag s_once;
    std::call_once(s_once, handleBusErrors);
    t_mapped = {uintptr_t(start), bytes};
}

MappedPages::~MappedPages()
{
    t_mapped = {};
}

} // namespace Juv

#include "cedualstring.h"

#include <mutex>
#include <unordered_set>

namespace {

std::string_view keptText(const std::string &text)
{
    // Leaked on purpose: keys may outlive every static object.
    static auto *const s_texts = new std::unordered_set<std::string>;
    static std::mutex s_mutex;
    const std::lock_guard lock(s_mutex);
    return *s_texts->insert(text).first;
}

} // namespace

CCEDualString::CCEDualString(const std::string &text)
{
    if (!text.empty())
        m_text = keptText(text);
}

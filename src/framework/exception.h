#pragma once

#include <stdexcept>
#include <string>

namespace Juv {

/// What framework and engine throw: what went wrong, and where or why in detail.
class Exception : public std::runtime_error
{
public:
    explicit Exception(const std::string &text, std::string details = {})
        : std::runtime_error(text), m_details(std::move(details))
    {
    }

    std::string Text() const { return what(); }
    const std::string &Details() const { return m_details; }

private:
    std::string m_details;
};

} // namespace Juv

#pragma once

#include "value.h"

#include <memory>
#include <string>

namespace Juv {

/// Turns values into the text of a Lua table and back, without loss.
///
/// Equal content gives equal text. Reading understands literals, tables and comments only; nothing
/// is ever run, so that texts from elsewhere can do no harm.
class LuaSerializer
{
public:
    /// The one syntax there is.
    static constexpr int kTableSyntax = 0;

    explicit LuaSerializer(int syntax = kTableSyntax);

    /// Collections nested deeper than this are neither written nor read.
    static constexpr int kMaximumNesting = 64;

    /// Writes `name = value`; false when the value is invalid or holds something that is.
    bool Write(const std::string &name, const Value &value, std::string &text) const;
    /// The value of that name, null when the text can't be read or holds no such name.
    std::unique_ptr<Value> Read(const std::string &name, const std::string &text) const;

    /// The value alone, for logs.
    static std::string Literal(const Value &value);
};

} // namespace Juv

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

    /// Writes `name = value`; false for an invalid value.
    bool Write(const std::string &name, const Value &value, std::string &text) const;
    /// The value of that name, null when the text can't be read or holds no such name.
    std::unique_ptr<Value> Read(const std::string &name, const std::string &text) const;
};

} // namespace Juv

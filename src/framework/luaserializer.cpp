#include "luaserializer.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace Juv {

namespace {

constexpr std::string_view kBlanks = " \t\r\n\f\v";
constexpr std::string_view kEmptyList = "{nil}"; // {} is an empty dictionary

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

bool isNameCharacter(char c)
{
    return isDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

bool isName(std::string_view text)
{
    return !text.empty() && !isDigit(text.front()) &&
           std::all_of(text.begin(), text.end(), isNameCharacter);
}

/// Writes literals. Goes on after what can't be read back, so that logs show everything.
class Writer
{
public:
    explicit Writer(std::string &text) : m_text(text) {}

    bool isExact() const { return m_exact; }

    void write(const Value &value)
    {
        m_exact = m_exact && value.IsValid();
        if (value.IsString())
            writeText(value.AsString());
        else if (value.IsNumber())
            writeNumber(value);
        else if (value.IsBool())
            m_text += value.AsBool() ? "true" : "false";
        else if (value.IsValueArray())
            writeList(value.AsValueArray());
        else if (value.IsDictionary())
            writeDictionary(value.AsDictionary());
        else
            m_text += "nil";
    }

private:
    template <typename T>
    void writeDigits(T number)
    {
        char digits[32];
        const auto end = std::to_chars(std::begin(digits), std::end(digits), number).ptr;
        m_text.append(digits, end);
    }

    void writeNumber(const Value &value)
    {
        if (!value.IsReal())
            return writeDigits(static_cast<long long>(value.AsDouble()));
        const size_t start = m_text.size();
        writeDigits(value.AsDouble());
        if (m_text.find_first_not_of("-0123456789", start) == std::string::npos)
            m_text += ".0"; // or it would come back as an int
    }

    void writeText(const std::string &text)
    {
        m_text += '"';
        for (const char c : text) {
            if (c == '"' || c == '\\')
                m_text += {'\\', c};
            else if (c == '\n')
                m_text += "\\n";
            else if (static_cast<unsigned char>(c) < ' ')
                m_text +=
                    {'\\', '0', static_cast<char>('0' + c / 10), static_cast<char>('0' + c % 10)};
            else
                m_text += c;
        }
        m_text += '"';
    }

    void writeList(const ValueArray &list)
    {
        if (list.Count() == 0) {
            m_text += kEmptyList;
            return;
        }
        open();
        for (size_t i = 0; i < list.Count(); ++i) {
            separate(i > 0);
            write(list[i]);
        }
        close();
    }

    void writeDictionary(const Dictionary &dictionary)
    {
        open();
        bool following = false;
        dictionary.Apply([&](const std::string &key, const Value &value) {
            separate(std::exchange(following, true));
            writeKey(key);
            m_text += " = ";
            write(value);
        });
        close();
    }

    void writeKey(const std::string &key)
    {
        if (isName(key)) {
            m_text += key;
            return;
        }
        m_text += '[';
        writeText(key);
        m_text += ']';
    }

    void separate(bool following)
    {
        if (following)
            m_text += ", ";
    }

    void open()
    {
        m_text += '{';
        if (++m_depth > LuaSerializer::kMaximumNesting)
            m_exact = false;
    }

    void close()
    {
        m_text += '}';
        --m_depth;
    }

    std::string &m_text;
    int m_depth = 0;
    bool m_exact = true;
};

/// Reads literals, tables and comments. Nothing means that the text isn't understood.
class Reader
{
public:
    explicit Reader(std::string_view text) : m_rest(text) {}

    /// Reads all assignments, and returns the value of the last one to that name.
    std::optional<Value> assignment(std::string_view wanted)
    {
        std::optional<Value> found;
        while (skipBlanks(), !m_rest.empty()) {
            const std::string_view name = takeName();
            if (!isName(name) || !take('='))
                return {};
            std::optional<Value> value = this->value();
            if (!value)
                return {};
            if (name == wanted)
                found = std::move(value);
            take(';');
        }
        return found;
    }

private:
    std::optional<Value> value()
    {
        skipBlanks();
        if (m_rest.empty())
            return {};
        const char first = m_rest.front();
        if (first == '{')
            return table();
        if (first == '"' || first == '\'')
            return quoted();
        if (first == '[')
            return bracketed();
        return word();
    }

    std::optional<Value> table()
    {
        if (m_depth == LuaSerializer::kMaximumNesting)
            return {};
        ++m_depth;
        take('{');
        Dictionary dictionary;
        ValueArray list;
        bool isList = false;
        while (!take('}')) {
            const std::optional<std::string> key = this->key();
            if (key || !takeNil()) {
                std::optional<Value> value = this->value();
                if (!value)
                    return {};
                if (key)
                    dictionary.SetValueForKey(*key, std::move(*value));
                else
                    list.Append(std::move(*value));
            }
            isList = isList || !key;
            if (!take(',') && !take(';') && peek() != '}')
                return {};
        }
        --m_depth;
        if (!isList)
            return dictionary;
        return dictionary.Count() == 0 ? std::optional<Value>(list) : std::nullopt;
    }

    /// The key with its equals sign, when one comes next.
    std::optional<std::string> key()
    {
        const std::string_view start = m_rest;
        std::optional<std::string> key;
        if (take('[')) {
            skipBlanks();
            if (key = quoted(); key && !take(']'))
                key.reset();
        } else if (const std::string_view name = takeName(); isName(name)) {
            key = name;
        }
        if (key && take('='))
            return key;
        m_rest = start;
        return {};
    }

    std::optional<Value> word()
    {
        const std::string_view word = takeWhile(
            [](char c) { return isNameCharacter(c) || c == '.' || c == '-' || c == '+'; });
        if (word == "true" || word == "false")
            return word == "true";
        if (word.find_first_not_of("-0123456789") == std::string_view::npos) {
            if (const auto number = this->number<int>(word))
                return *number;
            if (const auto number = this->number<unsigned int>(word))
                return *number;
        }
        return this->number<double>(word);
    }

    template <typename T>
    static std::optional<T> number(std::string_view word)
    {
        T number{};
        const char *const end = word.data() + word.size();
        const auto result = std::from_chars(word.data(), end, number);
        return result.ec == std::errc() && result.ptr == end ? std::optional(number) : std::nullopt;
    }

    std::optional<std::string> quoted()
    {
        const char quote = m_rest.empty() ? '\0' : m_rest.front();
        if (quote != '"' && quote != '\'')
            return {};
        std::string text;
        for (m_rest.remove_prefix(1); !m_rest.empty();) {
            const char c = takeCharacter();
            if (c == quote)
                return text;
            if (c != '\\')
                text += c;
            else if (const auto escaped = this->escaped())
                text += *escaped;
            else
                return {};
        }
        return {};
    }

    std::optional<char> escaped()
    {
        if (m_rest.empty())
            return {};
        if (isDigit(m_rest.front())) {
            const std::string_view digits = m_rest.substr(0, 3);
            const size_t length = std::min(digits.find_first_not_of("0123456789"), digits.size());
            const int code = *number<int>(digits.substr(0, length));
            m_rest.remove_prefix(length);
            return code < 256 ? std::optional(static_cast<char>(code)) : std::nullopt;
        }
        constexpr std::string_view kLetters = "abfnrtv\\\"'\n";
        constexpr std::string_view kMeanings = "\a\b\f\n\r\t\v\\\"'\n";
        const size_t index = kLetters.find(takeCharacter());
        return index < kLetters.size() ? std::optional(kMeanings[index]) : std::nullopt;
    }

    /// The text between [[ and ]], or [=[ and ]=] and so on.
    std::optional<std::string> bracketed()
    {
        const size_t level = m_rest.find_first_not_of('=', 1) - 1;
        if (level >= m_rest.size() || m_rest[level + 1] != '[')
            return {};
        std::string closing(level + 2, '=');
        closing.front() = closing.back() = ']';
        const size_t start = level + 2;
        const size_t end = m_rest.find(closing, start);
        if (end == std::string_view::npos) {
            m_rest = {};
            return {};
        }
        std::string text(m_rest.substr(start, end - start));
        m_rest.remove_prefix(end + closing.size());
        if (text.starts_with('\n'))
            text.erase(0, 1);
        return text;
    }

    void skipBlanks()
    {
        for (;;) {
            m_rest.remove_prefix(std::min(m_rest.find_first_not_of(kBlanks), m_rest.size()));
            if (!m_rest.starts_with("--"))
                return;
            m_rest.remove_prefix(2);
            if (!m_rest.starts_with('[') || !bracketed())
                m_rest.remove_prefix(std::min(m_rest.find('\n'), m_rest.size()));
        }
    }

    char peek()
    {
        skipBlanks();
        return m_rest.empty() ? '\0' : m_rest.front();
    }

    bool take(char expected)
    {
        if (peek() != expected)
            return false;
        m_rest.remove_prefix(1);
        return true;
    }

    char takeCharacter()
    {
        const char c = m_rest.front();
        m_rest.remove_prefix(1);
        return c;
    }

    std::string_view takeName()
    {
        skipBlanks();
        return takeWhile(isNameCharacter);
    }

    bool takeNil()
    {
        const std::string_view start = m_rest;
        if (takeName() == "nil")
            return true;
        m_rest = start;
        return false;
    }

    template <typename Predicate>
    std::string_view takeWhile(Predicate predicate)
    {
        const auto end = std::find_if_not(m_rest.begin(), m_rest.end(), predicate);
        const std::string_view taken = m_rest.substr(0, end - m_rest.begin());
        m_rest.remove_prefix(taken.size());
        return taken;
    }

    std::string_view m_rest;
    int m_depth = 0;
};

} // namespace

LuaSerializer::LuaSerializer(int) {}

bool LuaSerializer::Write(const std::string &name, const Value &value, std::string &text) const
{
    if (!isName(name))
        return false;
    std::string written = name + " = ";
    Writer writer(written);
    writer.write(value);
    if (!writer.isExact())
        return false;
    text = std::move(written);
    return true;
}

std::unique_ptr<Value> LuaSerializer::Read(const std::string &name, const std::string &text) const
{
    std::optional<Value> value = Reader(text).assignment(name);
    return value ? std::make_unique<Value>(std::move(*value)) : nullptr;
}

std::string LuaSerializer::Literal(const Value &value)
{
    std::string text;
    Writer(text).write(value);
    return text;
}

} // namespace Juv

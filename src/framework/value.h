#pragma once

#include <cstddef>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace Juv {

class Value;

/// A list of values. Copies are independent and cheap: the elements are shared until one changes.
class ValueArray
{
public:
    ValueArray() = default;
    ValueArray(std::initializer_list<Value> values);

    size_t Count() const;
    /// An invalid value when the index is out of range.
    const Value &GetValueAtIndex(size_t index) const;
    const Value &operator[](size_t index) const { return GetValueAtIndex(index); }

    void Append(Value value);
    void RemoveAllValues();

    /// Numbers compare by value: 1 equals 1.0.
    bool operator==(const ValueArray &other) const;
    std::string StringRepr() const;

private:
    std::shared_ptr<std::vector<Value>> m_values;
};

/// Named values, the form of all parameters of the engine.
///
/// Copies are independent and cheap. References to values stay valid until the dictionary changes.
class Dictionary
{
public:
    using Entry = std::pair<std::string_view, Value>;

    Dictionary() = default;
    Dictionary(std::initializer_list<Entry> entries);

    size_t Count() const;
    /// An invalid value when the key is absent.
    const Value &GetValueForKey(std::string_view key) const;
    /// Visits every entry in the order of the keys.
    void Apply(const std::function<void(const std::string &, const Value &)> &visitor) const;

    /// An invalid value removes the entry.
    void SetValueForKey(std::string_view key, Value value);
    void RemoveValueForKey(std::string_view key);
    void RemoveAllValues();
    /// Entries with equal keys are replaced.
    void AddEntriesFromDictionary(const Dictionary &other);

    /// Numbers compare by value: 1 equals 1.0.
    bool operator==(const Dictionary &other) const;
    /// The content for logs, sorted by key.
    std::string StringRepr() const;
    std::string OrderedStringRepr() const { return StringRepr(); }

private:
    std::shared_ptr<std::map<std::string, Value, std::less<>>> m_entries;
};

/// One parameter: a bool, a number, a text, a list or a dictionary; or nothing (invalid).
///
/// The readers never fail: what does not convert without loss gives false, 0, an empty text or an
/// empty collection, and sets `ok` to false.
class Value
{
public:
    Value() = default;
    Value(bool value) : m_data(value) {}
    Value(int value) : m_data(value) {}
    Value(unsigned int value) : m_data(value) {}
    Value(double value) : m_data(value) {}
    Value(std::string value);
    Value(const char *value) : Value(std::string(value ? value : "")) {}
    Value(ValueArray value) : m_data(std::move(value)) {}
    Value(Dictionary value) : m_data(std::move(value)) {}
    Value(const void *) = delete; // would silently become a bool

    static const Value &InvalidValue();

    bool IsValid() const { return m_data.index() != 0; }
    bool IsBool() const { return std::holds_alternative<bool>(m_data); }
    bool IsNumber() const;
    /// Whether it is kept as a double; such a number stays one when stored as text.
    bool IsReal() const { return std::holds_alternative<double>(m_data); }
    bool IsString() const { return std::holds_alternative<Text>(m_data); }
    bool IsValueArray() const { return std::holds_alternative<ValueArray>(m_data); }
    bool IsDictionary() const { return std::holds_alternative<Dictionary>(m_data); }

    bool AsBool(bool *ok = nullptr) const;
    int AsInt(bool *ok = nullptr) const;
    unsigned int AsUnsignedInt(bool *ok = nullptr) const;
    double AsDouble(bool *ok = nullptr) const;
    const char *AsCStr(bool *ok = nullptr) const { return AsString(ok).c_str(); }
    const std::string &AsString(bool *ok = nullptr) const;
    const ValueArray &AsValueArray(bool *ok = nullptr) const;
    const Dictionary &AsDictionary(bool *ok = nullptr) const;

    /// Numbers compare by value: 1 equals 1.0.
    bool operator==(const Value &other) const;
    std::string StringRepr() const;

private:
    using Text = std::shared_ptr<const std::string>;
    std::variant<std::monostate, bool, int, unsigned int, double, Text, ValueArray, Dictionary>
        m_data;
};

} // namespace Juv

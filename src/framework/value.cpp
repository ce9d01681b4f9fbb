#include "value.h"

#include "luaserializer.h"

#include <atomic>
#include <cmath>
#include <limits>

namespace Juv {

namespace {

/// The data to write to: a copy of its own when others share it.
template <typename Data>
Data &detach(std::shared_ptr<Data> &data)
{
    if (!data)
        data = std::make_shared<Data>();
    else if (data.use_count() > 1)
        data = std::make_shared<Data>(*data);
    else
        std::atomic_thread_fence(std::memory_order_acquire); // after the reads of former sharers
    return *data;
}

/// The data to read; a static empty one when there is none.
template <typename Data>
const Data &contentOf(const std::shared_ptr<Data> &data)
{
    static const Data s_empty{};
    return data ? *data : s_empty;
}

/// What the variant holds, else a static empty value.
template <typename T, typename Variant>
const T &heldOrEmpty(const Variant &data, bool *ok)
{
    static const T s_empty{};
    const T *held = std::get_if<T>(&data);
    if (ok)
        *ok = held;
    return held ? *held : s_empty;
}

template <typename T>
T wholeNumber(const Value &value, bool *ok)
{
    bool isNumber = false;
    const double number = value.AsDouble(&isNumber);
    const bool fits = isNumber && number >= std::numeric_limits<T>::min() &&
                      number <= std::numeric_limits<T>::max() && std::trunc(number) == number;
    if (ok)
        *ok = fits;
    return fits ? static_cast<T>(number) : T{};
}

} // namespace

ValueArray::ValueArray(std::initializer_list<Value> values)
    : m_values(std::make_shared<std::vector<Value>>(values))
{
}

size_t ValueArray::Count() const
{
    return contentOf(m_values).size();
}

const Value &ValueArray::GetValueAtIndex(size_t index) const
{
    return index < Count() ? (*m_values)[index] : Value::InvalidValue();
}

void ValueArray::Append(Value value)
{
    detach(m_values).push_back(std::move(value));
}

void ValueArray::RemoveAllValues()
{
    m_values.reset();
}

bool ValueArray::operator==(const ValueArray &other) const
{
    return m_values == other.m_values || contentOf(m_values) == contentOf(other.m_values);
}

std::string ValueArray::StringRepr() const
{
    return LuaSerializer::Literal(*this);
}

Dictionary::Dictionary(std::initializer_list<Entry> entries)
{
    for (const auto &[key, value] : entries)
        SetValueForKey(key, value);
}

size_t Dictionary::Count() const
{
    return contentOf(m_entries).size();
}

const Value &Dictionary::GetValueForKey(std::string_view key) const
{
    const auto &entries = contentOf(m_entries);
    const auto entry = entries.find(key);
    return entry == entries.end() ? Value::InvalidValue() : entry->second;
}

void Dictionary::Apply(const std::function<void(const std::string &, const Value &)> &visitor) const
{
    const auto entries = m_entries; // the visitor may change this dictionary
    for (const auto &[key, value] : contentOf(entries))
        visitor(key, value);
}

void Dictionary::SetValueForKey(std::string_view key, Value value)
{
    if (!value.IsValid())
        return RemoveValueForKey(key);
    detach(m_entries).insert_or_assign(std::string(key), std::move(value));
}

void Dictionary::RemoveValueForKey(std::string_view key)
{
    if (!GetValueForKey(key).IsValid())
        return;
    auto &entries = detach(m_entries);
    entries.erase(entries.find(key));
}

void Dictionary::RemoveAllValues()
{
    m_entries.reset();
}

void Dictionary::AddEntriesFromDictionary(const Dictionary &other)
{
    if (Count() == 0)
        *this = other;
    else
        other.Apply(
            [this](const std::string &key, const Value &value) { SetValueForKey(key, value); });
}

bool Dictionary::operator==(const Dictionary &other) const
{
    return m_entries == other.m_entries || contentOf(m_entries) == contentOf(other.m_entries);
}

std::string Dictionary::StringRepr() const
{
    return LuaSerializer::Literal(*this);
}

Value::Value(std::string value) : m_data(std::make_shared<const std::string>(std::move(value))) {}

const Value &Value::InvalidValue()
{
    static const Value s_invalid;
    return s_invalid;
}

bool Value::IsNumber() const
{
    return IsReal() || std::holds_alternative<int>(m_data) ||
           std::holds_alternative<unsigned int>(m_data);
}

bool Value::AsBool(bool *ok) const
{
    return heldOrEmpty<bool>(m_data, ok);
}

int Value::AsInt(bool *ok) const
{
    return wholeNumber<int>(*this, ok);
}

unsigned int Value::AsUnsignedInt(bool *ok) const
{
    return wholeNumber<unsigned int>(*this, ok);
}

double Value::AsDouble(bool *ok) const
{
    if (ok)
        *ok = IsNumber();
    if (const int *number = std::get_if<int>(&m_data))
        return *number;
    if (const unsigned int *number = std::get_if<unsigned int>(&m_data))
        return *number;
    return heldOrEmpty<double>(m_data, nullptr);
}

const std::string &Value::AsString(bool *ok) const
{
    static const std::string s_empty;
    const Text &text = heldOrEmpty<Text>(m_data, ok);
    return text ? *text : s_empty;
}

const ValueArray &Value::AsValueArray(bool *ok) const
{
    return heldOrEmpty<ValueArray>(m_data, ok);
}

const Dictionary &Value::AsDictionary(bool *ok) const
{
    return heldOrEmpty<Dictionary>(m_data, ok);
}

bool Value::operator==(const Value &other) const
{
    if (IsNumber() && other.IsNumber())
        return AsDouble() == other.AsDouble();
    if (IsString() && other.IsString())
        return AsString() == other.AsString();
    return m_data == other.m_data;
}

std::string Value::StringRepr() const
{
    return LuaSerializer::Literal(*this);
}

} // namespace Juv

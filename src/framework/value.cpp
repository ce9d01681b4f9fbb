#include "value.h"

#include "luaserializer.h"

#include <atomic>
#include <cmath>
#include <limits>
#include <map>
#include <vector>

namespace Juv {

struct ValueArray::Data
{
    std::vector<Value> values;
};

struct Dictionary::Data
{
    std::map<std::string, Value, std::less<>> entries;
};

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

template <typename T>
T checked(bool *ok, bool converted, T value)
{
    if (ok)
        *ok = converted;
    return converted ? value : T{};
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
    return checked(ok, fits, fits ? static_cast<T>(number) : T{});
}

} // namespace

ValueArray::ValueArray(std::initializer_list<Value> values)
    : m_data(std::make_shared<Data>(Data{values}))
{
}

size_t ValueArray::Count() const
{
    return m_data ? m_data->values.size() : 0;
}

const Value &ValueArray::GetValueAtIndex(size_t index) const
{
    return index < Count() ? m_data->values[index] : Value::InvalidValue();
}

void ValueArray::Append(Value value)
{
    detach(m_data).values.push_back(std::move(value));
}

void ValueArray::RemoveAllValues()
{
    m_data.reset();
}

bool ValueArray::operator==(const ValueArray &other) const
{
    if (m_data == other.m_data)
        return true;
    if (Count() != other.Count())
        return false;
    return Count() == 0 || m_data->values == other.m_data->values;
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
    return m_data ? m_data->entries.size() : 0;
}

const Value &Dictionary::GetValueForKey(std::string_view key) const
{
    if (!m_data)
        return Value::InvalidValue();
    const auto entry = m_data->entries.find(key);
    return entry == m_data->entries.end() ? Value::InvalidValue() : entry->second;
}

void Dictionary::Apply(const std::function<void(const std::string &, const Value &)> &visitor) const
{
    const auto data = m_data; // the visitor may change this dictionary
    if (!data)
        return;
    for (const auto &[key, value] : data->entries)
        visitor(key, value);
}

void Dictionary::SetValueForKey(std::string_view key, Value value)
{
    if (!value.IsValid())
        return RemoveValueForKey(key);
    detach(m_data).entries.insert_or_assign(std::string(key), std::move(value));
}

void Dictionary::RemoveValueForKey(std::string_view key)
{
    if (!GetValueForKey(key).IsValid())
        return;
    auto &entries = detach(m_data).entries;
    entries.erase(entries.find(key));
}

void Dictionary::RemoveAllValues()
{
    m_data.reset();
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
    if (m_data == other.m_data)
        return true;
    if (Count() != other.Count())
        return false;
    return Count() == 0 || m_data->entries == other.m_data->entries;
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
    if (const int *number = std::get_if<int>(&m_data))
        return checked<double>(ok, true, *number);
    if (const unsigned int *number = std::get_if<unsigned int>(&m_data))
        return checked<double>(ok, true, *number);
    return heldOrEmpty<double>(m_data, ok);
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

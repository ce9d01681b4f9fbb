#pragma once

#include "framework/value.h"

#include <QDebug>
#include <QMetaType>
#include <QString>

#include <string>
#include <string_view>

/// The name of an engine parameter, or one of the words that parameters hold as values.
///
/// As small as a pointer and as cheap to copy. Goes as it is into a `Juv::Dictionary`, both as key
/// and as value; `toString` gives the text for signals, variants and widgets.
class CCEDualString
{
public:
    /// The empty key.
    constexpr CCEDualString() = default;
    /// For constants: the literal itself is the text.
    explicit consteval CCEDualString(const char *literal) : m_text(literal) {}
    /// For texts that are found while the program runs. Each distinct one is kept for good.
    explicit CCEDualString(const std::string &text);

    constexpr bool isEmpty() const { return m_text.empty(); }
    constexpr std::string_view text() const { return m_text; }
    /// Null for the empty key.
    QString toString() const { return QString::fromUtf8(m_text.data(), m_text.size()); }

    constexpr operator std::string_view() const { return m_text; }
    operator Juv::Value() const { return std::string(m_text); }

    friend constexpr bool operator==(CCEDualString a, CCEDualString b)
    {
        return a.m_text == b.m_text;
    }
    friend constexpr bool operator==(CCEDualString a, std::string_view b) { return a.m_text == b; }
    friend size_t qHash(CCEDualString key, size_t seed = 0)
    {
        return qHashBits(key.m_text.data(), key.m_text.size(), seed);
    }
    friend QDebug operator<<(QDebug debug, CCEDualString key) { return debug << key.toString(); }

private:
    std::string_view m_text;
};
Q_DECLARE_METATYPE(CCEDualString)

#pragma once

#include "utils/singleton.h"

#include <QDomElement>
#include <QHash>
#include <QString>
#include <QVariant>

#include <functional>
#include <memory>
#include <vector>

namespace JUV_NAMESPACE {

struct QtSoapQName
{
    QString name;
    QString uri;

    /// Compares without regard to case. A key without URI finds its name in any namespace.
    bool matches(const QtSoapQName &key) const;
};

/// A value of a SOAP message. This base is the empty, invalid value that a failed lookup returns.
class QtSoapType
{
public:
    // clang-format off
    enum Type {
        Duration, DateTime, Time, Date, GYearMonth, GYear, GMonthDay, GDay, GMonth, Boolean,
        Base64Binary, HexBinary, Float, Double, AnyURI, QName, NOTATION, String, NormalizedString,
        Token, Language, Name, NMTOKEN, NCName, ID, IDREF, ENTITY, Decimal, Integer,
        NonPositiveInteger, NegativeInteger, Long, Int, Short, Byte, NonNegativeInteger,
        UnsignedLong, PositiveInteger, UnsignedInt, UnsignedShort, UnsignedByte, Array, Struct,
        Other
    };
    // clang-format on
    static QString typeToName(Type type);
    static Type nameToType(const QString &name);

    explicit QtSoapType(const QtSoapQName &name = {}, Type type = Other);
    virtual ~QtSoapType() = default;

    const QtSoapQName &name() const { return m_name; }
    void setName(const QtSoapQName &name) { m_name = name; }
    Type type() const { return m_type; }
    QString typeName() const { return typeToName(m_type); }

    virtual bool isValid() const { return false; }
    virtual void clear() {}

    virtual QVariant value() const { return {}; }
    QString toString() const { return value().toString(); }
    int toInt() const { return value().toInt(); }
    bool toBool() const { return value().toBool(); }

    /// Members by place, by name in any namespace, or by qualified name.
    virtual qsizetype count() const { return 0; }
    const QtSoapType &operator[](int index) const;
    const QtSoapType &operator[](const QString &name) const;
    const QtSoapType &operator[](const QtSoapQName &name) const;

    virtual QDomElement toDomElement(QDomDocument &document) const;
    virtual bool parse(const QDomElement &element);
    /// Why parsing failed.
    const QString &errorString() const { return m_error; }

protected:
    virtual const QtSoapType *member(int) const { return nullptr; }
    virtual const QtSoapType *member(const QtSoapQName &) const { return nullptr; }

    /// An element of the value's name, with the type that a reader should see.
    QDomElement typedElement(QDomDocument &document, const QString &type) const;
    void takeName(const QDomElement &element);

    Type m_type;
    QString m_error = "Unknown error";

private:
    QtSoapQName m_name;
};

/// Copies of a struct or an array share their members.
using QtSmartPtr = std::shared_ptr<QtSoapType>;

/// A text, a number or a boolean.
class QtSoapSimpleType : public QtSoapType
{
public:
    explicit QtSoapSimpleType(const QtSoapQName &name = {}, const QVariant &value = {});

    bool isValid() const override { return true; }
    void clear() override { m_value.clear(); }
    QVariant value() const override { return m_value; }
    QDomElement toDomElement(QDomDocument &document) const override;
    bool parse(const QDomElement &element) override;

private:
    QVariant m_value;
};

/// Named values in their order. Names may come more than once; lookups return the first.
class QtSoapStruct : public QtSoapType
{
public:
    explicit QtSoapStruct(const QtSoapQName &name = {}) : QtSoapType(name, Struct) {}

    void insert(const QtSmartPtr &item) { m_items.push_back(item); }
    const std::vector<QtSmartPtr> &items() const { return m_items; }
    /// The struct of that name, made when missing. An empty element counts as an empty struct.
    QtSoapStruct &subStruct(const QtSoapQName &name);
    /// The first member as a struct, null without members.
    QtSoapStruct *firstStruct();

    bool isValid() const override { return true; }
    void clear() override { m_items.clear(); }
    qsizetype count() const override { return qsizetype(m_items.size()); }
    QDomElement toDomElement(QDomDocument &document) const override;
    bool parse(const QDomElement &element) override;

protected:
    const QtSoapType *member(int index) const override;
    const QtSoapType *member(const QtSoapQName &name) const override;

private:
    std::vector<QtSmartPtr> m_items;
};

/// The prefixes under which namespaces are written.
class QtSoapNamespaces : public Singleton<QtSoapNamespaces>
{
public:
    static constexpr char kEnvelope[] = "http://schemas.xmlsoap.org/soap/envelope/";
    static constexpr char kEncoding[] = "http://schemas.xmlsoap.org/soap/encoding/";
    static constexpr char kSchemaInstance[] = "http://www.w3.org/1999/XMLSchema-instance";
    static constexpr char kSchema[] = "http://www.w3.org/1999/XMLSchema";

    void registerNamespace(const QString &prefix, const QString &uri) { m_prefixes[uri] = prefix; }
    QString prefixFor(const QString &uri) const { return m_prefixes.value(uri); }
    /// The name with the prefix of its namespace.
    QString qualified(const QString &uri, const QString &name) const;

private:
    friend class Singleton<QtSoapNamespaces>;
    QtSoapNamespaces();

    QHash<QString, QString> m_prefixes;
};

/// Creates values from XML elements.
class QtSoapTypeFactory : public Singleton<QtSoapTypeFactory>
{
public:
    using Maker = std::function<QtSmartPtr()>;

    /// How to create values of this type, whose name is given in lower case.
    bool registerHandler(const QString &typeName, const Maker &maker);
    /// Null when the element can't be read.
    QtSmartPtr soapType(const QDomElement &element);
    /// Why the last call failed.
    const QString &errorString() const { return m_error; }

private:
    friend class Singleton<QtSoapTypeFactory>;
    QtSoapTypeFactory();

    QHash<QString, Maker> m_makers;
    QString m_error;
};

/// "b" of "a:b".
QString localPart(const QString &qualifiedName);

} // namespace JUV_NAMESPACE

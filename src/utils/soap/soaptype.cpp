#include "soaptype.h"

#include "soaparray.h"

#include <QDomDocument>

#include <algorithm>

namespace JUV_NAMESPACE {

namespace {

constexpr const char *kTypeNames[] = {
    "duration",
    "dateTime",
    "time",
    "date",
    "gYearMonth",
    "gYear",
    "gMonthDay",
    "gDay",
    "gMonth",
    "boolean",
    "base64Binary",
    "hexBinary",
    "float",
    "double",
    "anyURI",
    "QName",
    "NOTATION",
    "string",
    "normalizedString",
    "token",
    "language",
    "name",
    "NMToken",
    "NCName",
    "ID",
    "IDREF",
    "ENTITY",
    "decimal",
    "integer",
    "nonPositiveInteger",
    "negativeInteger",
    "long",
    "int",
    "short",
    "byte",
    "nonNegativeInteger",
    "unsignedLong",
    "positiveInteger",
    "unsignedInt",
    "unsignedShort",
    "unsignedByte",
    "array",
    "struct",
    "other",
};
static_assert(std::size(kTypeNames) == QtSoapType::Other + 1);

QtSoapType::Type typeOf(const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return QtSoapType::Other;
    case QMetaType::Bool:
        return QtSoapType::Boolean;
    case QMetaType::Int:
        return QtSoapType::Int;
    default:
        return QtSoapType::String;
    }
}

} // namespace

QString localPart(const QString &qualifiedName)
{
    const qsizetype colon = qualifiedName.indexOf(':');
    return colon > 0 ? qualifiedName.mid(colon + 1) : qualifiedName;
}

bool QtSoapQName::matches(const QtSoapQName &key) const
{
    return name.compare(key.name, Qt::CaseInsensitive) == 0 &&
           (key.uri.isEmpty() || uri.compare(key.uri, Qt::CaseInsensitive) == 0);
}

QString QtSoapType::typeToName(Type type)
{
    return kTypeNames[type >= 0 && type < Other ? type : Other];
}

QtSoapType::Type QtSoapType::nameToType(const QString &name)
{
    const QString wanted = name.trimmed();
    for (int type = 0; type < Array; ++type) {
        if (wanted.compare(QLatin1String(kTypeNames[type]), Qt::CaseInsensitive) == 0)
            return Type(type);
    }
    return Other;
}

QtSoapType::QtSoapType(const QtSoapQName &name, Type type) : m_type(type), m_name(name) {}

static const QtSoapType &valueOrNone(const QtSoapType *value)
{
    static const QtSoapType s_none;
    return value ? *value : s_none;
}

const QtSoapType &QtSoapType::operator[](int index) const
{
    return valueOrNone(member(index));
}

const QtSoapType &QtSoapType::operator[](const QString &name) const
{
    return valueOrNone(member(QtSoapQName{name, {}}));
}

const QtSoapType &QtSoapType::operator[](const QtSoapQName &name) const
{
    return valueOrNone(member(name));
}

QDomElement QtSoapType::toDomElement(QDomDocument & /*document*/) const
{
    return {};
}

bool QtSoapType::parse(const QDomElement & /*element*/)
{
    return false;
}

QDomElement QtSoapType::typedElement(QDomDocument &document, const QString &type) const
{
    const QtSoapNamespaces &spaces = QtSoapNamespaces::instance();
    QDomElement element =
        m_name.uri.isEmpty()
            ? document.createElement(m_name.name)
            : document.createElementNS(m_name.uri, spaces.qualified(m_name.uri, m_name.name));
    if (!type.isEmpty()) {
        const QString uri = QtSoapNamespaces::kSchemaInstance;
        element.setAttributeNS(uri, spaces.qualified(uri, "type"), "xsd:" + type);
    }
    return element;
}

void QtSoapType::takeName(const QDomElement &element)
{
    m_name = {localPart(element.tagName()), element.namespaceURI()};
}

QtSoapSimpleType::QtSoapSimpleType(const QtSoapQName &name, const QVariant &value)
    : QtSoapType(name, typeOf(value)), m_value(value)
{
}

QDomElement QtSoapSimpleType::toDomElement(QDomDocument &document) const
{
    QDomElement element = typedElement(document, typeName());
    element.appendChild(document.createTextNode(toString()));
    return element;
}

bool QtSoapSimpleType::parse(const QDomElement &element)
{
    const QString text = element.text();
    m_type = nameToType(localPart(element.attribute("type", "string")));
    if (m_type == Boolean) {
        const QString word = text.trimmed().toLower();
        if (word == "true" || word == "false")
            m_value = word == "true";
    } else if (m_type == Float || m_type == Double) {
        m_value = text.toDouble();
    } else if (m_type >= Decimal && m_type <= UnsignedByte) {
        if (!text.isEmpty() && !text.front().isNumber() && text.front() != '-') {
            m_error = "Type error at element \"" + element.tagName() + '"';
            return false;
        }
        m_value = text.toInt();
    } else {
        m_value = text;
    }
    takeName(element);
    return true;
}

const QtSoapType *QtSoapStruct::member(int index) const
{
    return index >= 0 && index < count() ? m_items[size_t(index)].get() : nullptr;
}

const QtSoapType *QtSoapStruct::member(const QtSoapQName &name) const
{
    const auto found = std::find_if(m_items.begin(), m_items.end(), [&](const QtSmartPtr &item) {
        return item->name().matches(name);
    });
    return found == m_items.end() ? nullptr : found->get();
}

static QtSoapStruct &asStruct(QtSmartPtr &item)
{
    // An element without children was read as a text.
    if (!dynamic_cast<QtSoapStruct *>(item.get()))
        item = std::make_shared<QtSoapStruct>(item->name());
    return static_cast<QtSoapStruct &>(*item);
}

QtSoapStruct &QtSoapStruct::subStruct(const QtSoapQName &name)
{
    for (QtSmartPtr &item : m_items) {
        if (item->name().matches(name))
            return asStruct(item);
    }
    return asStruct(m_items.emplace_back(std::make_shared<QtSoapStruct>(name)));
}

QtSoapStruct *QtSoapStruct::firstStruct()
{
    return m_items.empty() ? nullptr : &asStruct(m_items.front());
}

QDomElement QtSoapStruct::toDomElement(QDomDocument &document) const
{
    QDomElement element = typedElement(document, {});
    for (const QtSmartPtr &item : m_items)
        element.appendChild(item->toDomElement(document));
    return element;
}

bool QtSoapStruct::parse(const QDomElement &element)
{
    m_items.clear();
    int index = 0;
    for (QDomNode child = element.firstChild(); !child.isNull(); child = child.nextSibling()) {
        const int place = index++;
        if (child.isComment())
            continue;
        if (!child.isElement()) {
            m_error = QString("In the struct element %1, the %2th child is not an element.")
                          .arg(element.tagName())
                          .arg(place);
            return false;
        }
        const QtSmartPtr item = QtSoapTypeFactory::instance().soapType(child.toElement());
        if (!item) {
            m_error = QString("In the struct element %1, child #%2, %3, was not recognized as a "
                              "SOAP type.")
                          .arg(element.tagName())
                          .arg(place)
                          .arg(child.toElement().tagName());
            return false;
        }
        m_items.push_back(item);
    }
    takeName(element);
    return true;
}

QtSoapNamespaces::QtSoapNamespaces()
{
    registerNamespace("SOAP-ENV", kEnvelope);
    registerNamespace("SOAP-ENC", kEncoding);
    registerNamespace("xsi", kSchemaInstance);
    registerNamespace("xsd", kSchema);
}

QString QtSoapNamespaces::qualified(const QString &uri, const QString &name) const
{
    return prefixFor(uri) + ':' + name;
}

QtSoapTypeFactory::QtSoapTypeFactory()
{
    const auto makeStruct = [] { return std::make_shared<QtSoapStruct>(); };
    registerHandler("struct", makeStruct);
    registerHandler("other", makeStruct);
    registerHandler("array", [] { return std::make_shared<QtSoapArray>(); });
    for (int type = QtSoapType::String; type < QtSoapType::Array; ++type)
        registerHandler(QString(kTypeNames[type]).toLower(),
                        [] { return std::make_shared<QtSoapSimpleType>(); });
    for (const char *name : {"boolean", "float", "double", "nmtokens"})
        registerHandler(name, [] { return std::make_shared<QtSoapSimpleType>(); });
}

bool QtSoapTypeFactory::registerHandler(const QString &typeName, const Maker &maker)
{
    if (m_makers.contains(typeName)) {
        m_error = "A handler for " + typeName + " is already registered.";
        return false;
    }
    m_makers.insert(typeName, maker);
    return true;
}

QtSmartPtr QtSoapTypeFactory::soapType(const QDomElement &element)
{
    Maker maker = m_makers.value(localPart(element.attribute("type")).toLower());
    if (!maker) {
        const bool isArray = localPart(element.tagName()).toLower() == "array";
        const bool hasMembers = element.firstChild().isElement();
        maker = m_makers.value(!hasMembers ? "string" : isArray ? "array" : "struct");
    }
    const QtSmartPtr value = maker();
    if (value->parse(element))
        return value;
    m_error = value->errorString();
    return nullptr;
}

} // namespace JUV_NAMESPACE

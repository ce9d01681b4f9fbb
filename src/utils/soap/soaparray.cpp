#include "soaparray.h"

#include <QDomDocument>
#include <QStringList>

#include <algorithm>

namespace JUV_NAMESPACE {

static QString joined(const QList<int> &numbers, const char *separator)
{
    QStringList texts;
    for (const int number : numbers)
        texts += QString::number(number);
    return texts.join(separator);
}

QtSoapArray::QtSoapArray(const QtSoapQName &name, Type itemType, const QList<int> &sizes)
    : QtSoapType(name, Array), m_itemType(itemType), m_sizes(sizes)
{
}

void QtSoapArray::clear()
{
    *this = QtSoapArray(name());
}

QString QtSoapArray::sizeString() const
{
    return '[' + joined(m_sizes, ",") + ']';
}

QString QtSoapArray::arrayTypeString() const
{
    if (m_itemType != Array)
        return typeToName(m_itemType);
    QString sizes;
    const QtSoapArray *array = this;
    while (!array->m_items.empty()) {
        sizes += array->sizeString();
        const QtSoapType *first = array->m_items.begin()->second.get();
        array = dynamic_cast<const QtSoapArray *>(first);
        if (!array)
            return first->typeName() + sizes;
    }
    return "int" + sizes;
}

qint64 QtSoapArray::indexOf(const Position &position) const
{
    qint64 index = 0;
    for (qsizetype i = 0; i < position.size(); ++i)
        index = index * m_sizes.value(i) + position[i];
    return index;
}

QtSoapArray::Position QtSoapArray::positionOf(qint64 index) const
{
    Position position(m_sizes.size());
    for (qsizetype i = m_sizes.size() - 1; i > 0; --i) {
        const int size = std::max(m_sizes[i], 1);
        position[i] = int(index % size);
        index /= size;
    }
    position[0] = int(index);
    return position;
}

bool QtSoapArray::append(const QtSmartPtr &item)
{
    const qint64 index = m_items.empty() ? 0 : m_items.rbegin()->first + 1;
    if (m_sizes.size() != 1) {
        qWarning("Attempted to insert item at position (%lld) in %lld-dimensional QtSoapArray.",
                 index, m_sizes.size());
        return false;
    }
    m_items[index] = item;
    return true;
}

bool QtSoapArray::insert(int index, const QtSmartPtr &item)
{
    if (m_itemType == Other)
        m_itemType = item->type();
    if (m_itemType != item->type()) {
        qWarning("Attempted to insert item of type \"%s\" in QtSoapArray of type \"%s\".",
                 qPrintable(item->typeName()), qPrintable(typeToName(m_itemType)));
        return false;
    }
    m_items[index] = item;
    return true;
}

bool QtSoapArray::insert(const Position &position, const QtSmartPtr &item)
{
    const QString place = joined(position, ", ");
    if (position.size() != m_sizes.size()) {
        qWarning("Attempted to insert item at position (%s) in %lld-dimensional QtSoapArray.",
                 qPrintable(place), m_sizes.size());
        return false;
    }
    QStringList ranges;
    bool inside = true;
    for (qsizetype i = 0; i < position.size(); ++i) {
        ranges += QString("0..%1").arg(m_sizes[i] - 1);
        inside = inside && position[i] >= 0 && position[i] < m_sizes[i];
    }
    if (!inside) {
        qWarning("Attempted to insert item at position (%s) when range of QtSoapArray is (%s)",
                 qPrintable(place), qPrintable(ranges.join(", ")));
        return false;
    }
    return insert(int(indexOf(position)), item);
}

const QtSoapType &QtSoapArray::at(const Position &position) const
{
    return (*this)[int(indexOf(position))];
}

const QtSoapType *QtSoapArray::member(int index) const
{
    const auto found = m_items.find(index);
    return found == m_items.end() ? nullptr : found->second.get();
}

QDomElement QtSoapArray::toDomElement(QDomDocument &document) const
{
    const QtSoapNamespaces &spaces = QtSoapNamespaces::instance();
    const QString encoding = QtSoapNamespaces::kEncoding;
    const QString envelope = QtSoapNamespaces::kEnvelope;
    QDomElement element = typedElement(document, "Array");
    element.setAttributeNS(encoding, spaces.qualified(encoding, "arrayType"),
                           "xsd:" + arrayTypeString());
    for (const auto &[index, item] : m_items) {
        QDomElement child = item->toDomElement(document);
        child.setTagName("item");
        child.setAttributeNS(envelope, spaces.qualified(envelope, "position"),
                             '[' + joined(positionOf(index), ",") + ']');
        element.appendChild(child);
    }
    return element;
}

bool QtSoapArray::parse(const QDomElement &element)
{
    if (localPart(element.attribute("type", "array")).toLower() != "array")
        return false;
    m_items.clear();
    qint64 index = 0;
    for (QDomNode node = element.firstChild(); !node.isNull(); node = node.nextSibling()) {
        if (node.isComment())
            continue;
        const QDomElement child = node.toElement();
        const QtSmartPtr item =
            child.isNull() ? nullptr : QtSoapTypeFactory::instance().soapType(child);
        if (!item)
            return false;
        if (child.hasAttribute("position"))
            index = child.attribute("position").toInt();
        m_items[index++] = item;
    }
    takeName(element);
    return true;
}

} // namespace JUV_NAMESPACE

#pragma once

#include "soaptype.h"

#include <QList>

#include <map>

namespace JUV_NAMESPACE {

/// An array of values of one type, in one to five dimensions. Places may be empty.
class QtSoapArray : public QtSoapType
{
public:
    using Position = QList<int>;

    explicit QtSoapArray(const QtSoapQName &name = {}, Type itemType = Other,
                         const QList<int> &sizes = {0});

    /// The item types of the array and of those in it, with their sizes: "string[2][2]".
    QString arrayTypeString() const;
    /// Items by their index, which runs fastest along the last dimension.
    const std::map<qint64, QtSmartPtr> &items() const { return m_items; }

    // A refused item is logged as a warning.
    /// Adds an item behind the last, in an array of one dimension.
    bool append(const QtSmartPtr &item);
    bool insert(int index, const QtSmartPtr &item);
    bool insert(const Position &position, const QtSmartPtr &item);
    const QtSoapType &at(const Position &position) const;

    bool isValid() const override { return true; }
    void clear() override;
    qsizetype count() const override { return qsizetype(m_items.size()); }
    QDomElement toDomElement(QDomDocument &document) const override;
    bool parse(const QDomElement &element) override;

protected:
    const QtSoapType *member(int index) const override;

private:
    QString sizeString() const;
    qint64 indexOf(const Position &position) const;
    Position positionOf(qint64 index) const;

    std::map<qint64, QtSmartPtr> m_items;
    Type m_itemType;
    QList<int> m_sizes; // one for each dimension
};

} // namespace JUV_NAMESPACE

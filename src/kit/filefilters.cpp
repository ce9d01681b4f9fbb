#include "filefilters.h"

#include <QRegularExpression>
#include <QStringList>

#include <algorithm>

namespace FileFilters {
namespace {

// The suffixes with their dots; "*" alone has none.
QStringList suffixes(const QString &filter)
{
    static const QRegularExpression s_pattern(R"(\*(\.[^\s;*?)]+))");
    QStringList result;
    for (auto match = s_pattern.globalMatch(filter); match.hasNext();)
        result += match.next().captured(1);
    return result;
}

} // namespace

QString withCapitals(const QString &filter)
{
    QString capitals;
    for (const QString &suffix : suffixes(filter)) {
        if (const QString capital = suffix.toUpper(); !filter.contains('*' + capital))
            capitals += " *" + capital;
    }
    const auto end = filter.lastIndexOf(')');
    return end < 0 ? filter + capitals : QString(filter).insert(end, capitals);
}

bool hasSuffix(const QString &fileName, const QString &filter)
{
    const QStringList known = suffixes(filter);
    return std::any_of(known.begin(), known.end(), [&](const QString &suffix) {
        return fileName.endsWith(suffix, Qt::CaseInsensitive);
    });
}

QString withSuffix(const QString &fileName, const QString &filter)
{
    return hasSuffix(fileName, filter) ? fileName : fileName + suffixes(filter).value(0);
}

} // namespace FileFilters

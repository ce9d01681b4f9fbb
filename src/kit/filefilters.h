#pragma once

#include <QString>

/// Name filters such as "JPEG (*.jpg *.jpeg)", as file choosers understand them.
namespace FileFilters {

/// Adds "*.JPG" beside "*.jpg", for choosers that are case-sensitive.
QString withCapitals(const QString &filter);
/// Whether the name ends with one of the filter's suffixes.
bool hasSuffix(const QString &fileName, const QString &filter);
/// Adds the filter's first suffix to a name that has none of its suffixes.
QString withSuffix(const QString &fileName, const QString &filter);

} // namespace FileFilters

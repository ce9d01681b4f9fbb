#pragma once

#include <QStringList>

/// The folder with the user's calibration modules. Identifiers come from lists of others, and
/// become file names here.
namespace ModuleFiles {

/// Starts the identifiers of modules that are written anew for each picture.
inline const QString kMeasuredPrefix = QStringLiteral("lensfun_");

/// On the first start, installs the maker's list and the modules that come with the program.
void installInitial();

/// Whether the identifier can name a file of the folder, and nothing else.
bool isValidId(const QString &id);
/// Empty for an invalid identifier.
QString path(const QString &id);
QStringList installedIds();
/// Replaces the module of that name by these bytes, if they are one. An invalid or foreign file
/// leaves everything as it was.
bool install(const QString &id, const QByteArray &content);

} // namespace ModuleFiles

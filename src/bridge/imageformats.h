#pragma once

#include "framework/fileformat.h"

#include <QFileInfo>
#include <QList>
#include <QStringList>

// Which pictures the program opens and saves, and how dialogs name them.

namespace CeUtils {

/// The formats the program can read, in the order in which lists show them.
QList<Juv::FileFormat> allFileFormats();
/// Those that are opened for correction and saved: JPEG and TIFF.
QList<Juv::FileFormat> editableFileFormats();
bool isEditableFileFormat(Juv::FileFormat format);
bool isRawFileFormat(Juv::FileFormat format);

/// "JPEG", "TIFF" and so on; empty for formats without a name.
QString formatName(Juv::FileFormat format);

/// With their dot.
QStringList extensionsForFormat(Juv::FileFormat format);
QStringList extensionsForFormats(const QList<Juv::FileFormat> &formats);
/// ".jpg" becomes "*.jpg".
QStringList nameFiltersFromExtensions(const QStringList &extensions);

/// The editable format of that suffix, `kNone` when there is none.
Juv::FileFormat editableFormatOfSuffix(const QString &suffix);
/// The file's format when it is an accepted one, else `kNone`, as for hidden files. Looks at the
/// name; on demand also into the file.
Juv::FileFormat fileFormatOf(const QFileInfo &file, bool inspectContent,
                             const QList<Juv::FileFormat> &accepted = editableFileFormats());

} // namespace CeUtils

namespace FileDialogUtils {

/// "description (*.a *.b)", the form that file dialogs take.
QString imageFilesOpenFilterString(const QString &description, const QString &patterns);
/// The filter of one format.
QString imageFilesFilter(Juv::FileFormat format);
/// The filter of the editable format of that suffix, or an empty text.
QString filterForSuffix(const QString &suffix);
/// One filter for each format that can be saved.
QString saveFilesFilter();

} // namespace FileDialogUtils

namespace OTCEUtils {

/// "JPG", "TIFF" or "RAW", as statistics count them.
QString fileFormatToString(Juv::FileFormat format);

} // namespace OTCEUtils

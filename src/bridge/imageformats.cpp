#include "imageformats.h"

#include "utils/log.h"

#include <QCoreApplication>

#include <algorithm>

using Juv::FileFormat;

namespace {

enum Kind { kPicture, kRaw };
enum Use { kListed, kKnown };

struct Format
{
    FileFormat format;
    const char *name;
    const char *extensions;
    Kind kind;
    Use use;
};

// In the order in which lists show them.
constexpr Format kFormats[] = {
    {FileFormat::kJpeg, "JPEG", ".jpg .jpeg .jpe", kPicture, kListed},
    {FileFormat::kTiff, "TIFF", ".tiff .tif", kPicture, kListed},
    {FileFormat::kDngLinear, "DNG", ".dng", kRaw, kListed},
    {FileFormat::kDng, "DNG", ".dng", kRaw, kListed},
    {FileFormat::kRawTiff, "TIFF", ".tiff .tif", kRaw, kListed},
    {FileFormat::kCr2, "CR2", ".cr2", kRaw, kListed},
    {FileFormat::kCr3, "CR3", ".cr3", kRaw, kListed},
    {FileFormat::k3fr, "3FR", ".3fr", kRaw, kListed},
    {FileFormat::kCrw, "CRW", ".crw", kRaw, kListed},
    {FileFormat::kNef, "NEF", ".nef", kRaw, kListed},
    {FileFormat::kMrw, "MRW", ".mrw", kRaw, kListed},
    {FileFormat::kArw, "ARW", ".arw", kRaw, kListed},
    {FileFormat::kRaf, "RAF", ".raf", kRaw, kListed},
    {FileFormat::kPef, "PEF", ".pef", kRaw, kListed},
    {FileFormat::kOrf, "ORF", ".orf .ori", kRaw, kListed},
    {FileFormat::kRw2, "RW2", ".rw2", kRaw, kListed},
    {FileFormat::kNrw, "NRW", ".nrw", kRaw, kListed},
    {FileFormat::kSrw, "SRW", ".srw", kRaw, kListed},
    {FileFormat::kJuv, "JUV", ".juv .dng", kRaw, kListed},
    {FileFormat::kRwl, "RWL", ".rwl", kPicture, kListed},
    {FileFormat::kIiq, "IIQ", ".iiq", kRaw, kListed},
    {FileFormat::kRawOther, "", "", kRaw, kKnown},
    {FileFormat::kBmp, "BMP", ".bmp", kPicture, kKnown},
    {FileFormat::kCfa, "CFA", ".cfa", kRaw, kKnown},
    {FileFormat::kPng, "PNG", ".png", kPicture, kKnown},
    {FileFormat::kThm, "THM", ".thm", kPicture, kKnown},
};

const Format &entryOf(FileFormat format)
{
    static constexpr Format kUnknown{FileFormat::kNone, "", "", kPicture, kKnown};
    const auto entry = std::find_if(std::begin(kFormats), std::end(kFormats),
                                    [format](const Format &e) { return e.format == format; });
    return entry == std::end(kFormats) ? kUnknown : *entry;
}

} // namespace

namespace CeUtils {

QList<FileFormat> allFileFormats()
{
    QList<FileFormat> formats;
    for (const Format &entry : kFormats) {
        if (entry.use == kListed)
            formats << entry.format;
    }
    return formats;
}

QList<FileFormat> editableFileFormats()
{
    return {FileFormat::kJpeg, FileFormat::kTiff};
}

bool isEditableFileFormat(FileFormat format)
{
    return format == FileFormat::kJpeg || format == FileFormat::kTiff;
}

bool isRawFileFormat(FileFormat format)
{
    return entryOf(format).kind == kRaw;
}

QString formatName(FileFormat format)
{
    return entryOf(format).name;
}

QStringList extensionsForFormat(FileFormat format)
{
    return QString(entryOf(format).extensions).split(' ', Qt::SkipEmptyParts);
}

QStringList extensionsForFormats(const QList<FileFormat> &formats)
{
    QStringList extensions;
    for (const FileFormat format : formats)
        extensions << extensionsForFormat(format);
    extensions.removeDuplicates();
    return extensions;
}

QStringList nameFiltersFromExtensions(const QStringList &extensions)
{
    QStringList filters;
    for (const QString &extension : extensions)
        filters << '*' + extension;
    return filters;
}

static FileFormat formatOfSuffix(const QString &suffix, const QList<FileFormat> &formats)
{
    const QString extension = suffix.startsWith('.') ? suffix : '.' + suffix;
    for (const FileFormat format : formats) {
        if (extensionsForFormat(format).contains(extension, Qt::CaseInsensitive))
            return format;
    }
    return FileFormat::kNone;
}

FileFormat editableFormatOfSuffix(const QString &suffix)
{
    return formatOfSuffix(suffix, editableFileFormats());
}

FileFormat fileFormatOf(const QFileInfo &file, bool inspectContent,
                        const QList<FileFormat> &accepted)
{
    if (file.isHidden())
        return FileFormat::kNone;
    const FileFormat byName = formatOfSuffix(file.suffix(), accepted);
    if (byName == FileFormat::kNone || !inspectContent)
        return byName;
    const FileFormat format = Juv::GetFileFormat(file.absoluteFilePath().toStdString());
    return accepted.contains(format) ? format : FileFormat::kNone;
}

} // namespace CeUtils

namespace FileDialogUtils {

QString imageFilesOpenFilterString(const QString &description, const QString &patterns)
{
    if (!CHECK("imageFilesOpenFilterString", !patterns.isEmpty(), "empty files filter") ||
        !CHECK("imageFilesOpenFilterString", !description.isEmpty(), "empty filter description"))
        return {};
    return QStringLiteral("%1 (%2)").arg(description, patterns);
}

QString imageFilesFilter(FileFormat format)
{
    const QString description = QCoreApplication::translate("FileDialogUtils", "%1 Image files")
                                    .arg(CeUtils::formatName(format));
    const QStringList extensions = CeUtils::extensionsForFormat(format);
    return imageFilesOpenFilterString(description,
                                      CeUtils::nameFiltersFromExtensions(extensions).join(' '));
}

QString filterForSuffix(const QString &suffix)
{
    const FileFormat format = CeUtils::editableFormatOfSuffix(suffix);
    return format == FileFormat::kNone ? QString() : imageFilesFilter(format);
}

QString saveFilesFilter()
{
    QStringList filters;
    for (const FileFormat format : CeUtils::editableFileFormats())
        filters << imageFilesFilter(format);
    return filters.join(";;");
}

} // namespace FileDialogUtils

QString OTCEUtils::fileFormatToString(FileFormat format)
{
    if (!CHECK("OTCEUtils::fileFormatToString", format != FileFormat::kNone))
        return {};
    if (format == FileFormat::kJpeg)
        return QStringLiteral("JPG");
    return format == FileFormat::kTiff ? QStringLiteral("TIFF") : QStringLiteral("RAW");
}

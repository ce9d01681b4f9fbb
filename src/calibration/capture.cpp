#include "capture.h"

#include "bridge/enginevalues.h"
#include "bridge/juvimagewrapper.h"

#include <QStringList>

#include <algorithm>

namespace {

QString textOf(const Juv::Exif &exif, const char *key)
{
    const auto text = Juv::TagAs<std::string>(exif.GetValue(key));
    return QString::fromStdString(text.value_or("")).trimmed();
}

double numberOf(const Juv::Exif &exif, const char *key)
{
    const auto item = exif.GetValue(key);
    return Juv::TagAs<double>(item).value_or(Juv::TagAs<int>(item).value_or(0));
}

/// Where makers note whether the user lets the camera correct distortion, 0 for off. Some of these
/// entries are rows of numbers.
constexpr std::pair<const char *, int> kCorrectionNotes[] = {
    {"Exif.Canon.0x4016", 7},  {"Exif.CanonVigCor2.0x0007", 0}, // the same since Exiv2 0.28
    {"Exif.Nikon3.0x002b", 4}, {"Exif.OlympusCs.0x050b", 0},    {"Exif.Pentax.0x007d", 0},
    {"Exif.Sony1.0x2013", 0},  {"Exif.Sony2.0x2013", 0},
};

std::optional<bool> notedCorrection(const Juv::Exif &exif)
{
    for (const auto &[key, place] : kCorrectionNotes) {
        const auto single = Juv::TagAs<int>(exif.GetValue(key));
        bool isNumber = single.has_value();
        const int value =
            single ? *single : textOf(exif, key).split(' ').value(place).toInt(&isNumber);
        if (isNumber && value >= 0) // negative when the camera has no such choice
            return value > 0;
    }
    return {};
}

double aspectRatio(QSize size)
{
    return CeUtils::aspectRatio(size.width() < size.height() ? size.transposed() : size);
}

int yearOf(const Juv::Metadata &metadata)
{
    const auto item = metadata.GetTagItem(Juv::Metadata::TagId::kDateTime);
    const auto time = Juv::TagAs<Juv::Metadata::DateTime>(item);
    return time ? time->year : 0;
}

} // namespace

Capture Capture::of(const CJuvImageWrapper &picture)
{
    constexpr int kRaw = 2;
    const Juv::MetadataPtr metadata = picture.effectiveMetadata();
    const auto exif = metadata->GetExifRepresentation();
    if (!exif)
        return {};
    const Juv::Exif::NumberedLens numbered = exif->LensByNumber();
    return {.maker = textOf(*exif, "Exif.Image.Make"),
            .camera = textOf(*exif, "Exif.Image.Model"),
            .lens = QString::fromStdString(exif->LensName()),
            .focalLength = metadata->FocalLength().value_or(0.0),
            .numberedLens = QString::fromStdString(numbered.name),
            .isLensNumberUnique = numbered.isUnique,
            .focalLength35mm = numberOf(*exif, "Exif.Photo.FocalLengthIn35mmFilm"),
            .digitalZoom = std::max(1.0, numberOf(*exif, "Exif.Photo.DigitalZoomRatio")),
            .aspectRatio = ::aspectRatio(picture.actualSize()),
            .year = yearOf(*metadata),
            .isJpegOfCamera =
                picture.fileFormat() == Juv::FileFormat::kJpeg && metadata->ImageKind() != kRaw,
            .notedCorrection = ::notedCorrection(*exif)};
}

#include "fileitemreader.h"

#include "bridge/enginevalues.h"
#include "bridge/imageformats.h"
#include "bridge/juvimagewrapper.h"

#include <QDateTime>

using Juv::Metadata;

namespace {

QDateTime shootingTime(const Juv::MetadataPtr &metadata)
{
    const auto item = metadata->GetTagItem(Metadata::TagId::kDateTime);
    const auto time = Juv::TagAs<Metadata::DateTime>(item);
    if (!time)
        return {};
    return QDateTime(QDate(time->year, time->month, time->day),
                     QTime(time->hour, time->minute, time->second, time->millisecond),
                     Qt::OffsetFromUTC,
                     metadataTimeZoneOffsetToUtcOffsetSeconds(time->timeZoneOffset));
}

QString text(const Juv::MetadataPtr &metadata, Metadata::TagId tag)
{
    return OTCEUtils::getMetadataTagValue(metadata, tag).trimmed();
}

double number(const Juv::MetadataPtr &metadata, Metadata::TagId tag)
{
    const auto item = metadata->GetTagItem(tag);
    return Juv::TagAs<double>(item).value_or(Juv::TagAs<int>(item).value_or(0));
}

void setFileAttributes(CFileItem &item)
{
    const QFileInfo &file = item.fileInfo();
    // Few file systems record when a file was created.
    const QDateTime birthTime = file.birthTime();
    item.setAttribute(faFileSize, file.size());
    item.setAttribute(faLastModified, file.lastModified());
    item.setAttribute(faBirthTime, birthTime);
    item.setAttribute(faDate, birthTime.isValid() ? birthTime : file.lastModified());
}

void setCameraAttributes(CFileItem &item, const Juv::MetadataPtr &metadata)
{
    const QDateTime time = shootingTime(metadata);
    item.setAttribute(faShootDateTime, time);
    if (time.isValid())
        item.setAttribute(faDate, time);
    item.setAttribute(faBodyMaker, text(metadata, Metadata::TagId::kMaker));
    item.setAttribute(faSoftwareCreator, text(metadata, Metadata::TagId::kSoftware));
    item.setAttribute(faIsoLevel, int(number(metadata, Metadata::TagId::kIsoSpeed)));
    item.setAttribute(faExposureTime, number(metadata, Metadata::TagId::kExposureTime));
    item.setAttribute(faAperture, number(metadata, Metadata::TagId::kAperture));
}

} // namespace

CFileItemPtr readFileItem(const QFileInfo &file, const QList<Juv::FileFormat> &acceptedFormats)
{
    const Juv::FileFormat format = CeUtils::fileFormatOf(file, true, acceptedFormats);
    if (format == Juv::FileFormat::kNone)
        return {};
    const CJuvImageWrapperPtr picture = CJuvImageWrapper::createFromFile(
        file.absoluteFilePath(), {}, CJuvImageWrapper::LoadKind::Info, format);
    if (!picture)
        return {};
    const auto item = CFileItemPtr::create(file, format);
    setFileAttributes(*item);
    setCameraAttributes(*item, picture->metadata());
    return item;
}

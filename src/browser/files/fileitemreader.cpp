#include "fileitemreader.h"

#include "bridge/enginevalues.h"
#include "bridge/imageformats.h"
#include "bridge/juvimagewrapper.h"

#include <QDateTime>

using Juv::Metadata;

namespace {

QDateTime shootingTime(const Metadata &metadata)
{
    const auto item = metadata.GetTagItem(Metadata::TagId::kDateTime);
    const auto *const time = item ? std::get_if<Metadata::DateTime>(&*item) : nullptr;
    if (!time)
        return {};
    return QDateTime(QDate(time->year, time->month, time->day),
                     QTime(time->hour, time->minute, time->second, time->millisecond),
                     Qt::OffsetFromUTC,
                     metadataTimeZoneOffsetToUtcOffsetSeconds(time->timeZoneOffset));
}

QString text(const Metadata &metadata, Metadata::TagId tag)
{
    const auto item = metadata.GetTagItem(tag);
    const auto *const value = item ? std::get_if<std::string>(&*item) : nullptr;
    return value ? QString::fromStdString(*value).trimmed() : QString();
}

double number(const Metadata &metadata, Metadata::TagId tag)
{
    const auto item = metadata.GetTagItem(tag);
    if (!item)
        return 0;
    if (const int *const whole = std::get_if<int>(&*item))
        return *whole;
    const double *const value = std::get_if<double>(&*item);
    return value ? *value : 0;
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

void setCameraAttributes(CFileItem &item, const Metadata &metadata)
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
    if (const Juv::MetadataPtr metadata = picture->metadata())
        setCameraAttributes(*item, *metadata);
    return item;
}

#include "enginevalues.h"

#include "enginekeys.h"
#include "utils/log.h"
#include "utils/rounding.h"

using JUV_NAMESPACE::roundWithPrecision;

namespace CeUtils {

bool fuzzyEquals(const Juv::Value &a, const Juv::Value &b)
{
    return a.IsNumber() && b.IsNumber() ? qFuzzyCompare(a.AsDouble(), b.AsDouble()) : a == b;
}

QRectF juvCropToQRectF(const Juv::ValueArray &crop, int decimals)
{
    if (!CHECK("CeUtils::juvCropToQRectF", crop.Count() == 4))
        return {};
    const auto rounded = [&](int index) {
        return roundWithPrecision(crop[index].AsDouble(), decimals);
    };
    return {rounded(0), rounded(1), rounded(2), rounded(3)};
}

const Juv::ValueArray &fullImageRectArray()
{
    static const Juv::ValueArray s_fullImage{0.0, 0.0, 1.0, 1.0};
    return s_fullImage;
}

double aspectRatio(QSize size)
{
    return size.isEmpty() ? 0.0 : double(size.width()) / size.height();
}

bool isOriginalAspectRatio(double ratio, QSize imageSize)
{
    return ratio == 0 || qFuzzyCompare(roundWithPrecision(aspectRatio(imageSize), 4),
                                       roundWithPrecision(ratio, 4));
}

bool usesCalibration(const Juv::Dictionary &parameters)
{
    return parameters.GetValueForKey(CeKeys::DistortionActive).AsBool() &&
           parameters.GetValueForKey(CeKeys::DistortionType) == CeKeys::Auto;
}

} // namespace CeUtils

QString OTCEUtils::getMetadataTagValue(const Juv::MetadataPtr &metadata, Juv::Metadata::TagId tag)
{
    if (!CHECK("OTCEUtils::getMetadataTagValue", metadata, "Metadata is nullptr"))
        return {};
    const auto text = Juv::TagAs<std::string>(metadata->GetTagItem(tag));
    return text ? QString::fromStdString(*text) : QString();
}

int metadataTimeZoneOffsetToUtcOffsetSeconds(const Juv::Metadata::TimeZoneOffset &offset)
{
    if (!offset.present)
        return 0;
    const int seconds = (offset.hours * 60 + offset.minutes) * 60;
    if (offset.sign == 0)
        return seconds;
    return CHECK("metadataTimeZoneOffsetToUtcOffsetSeconds", offset.sign == 1) ? -seconds : 0;
}

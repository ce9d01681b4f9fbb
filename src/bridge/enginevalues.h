#pragma once

#include "framework/metadata.h"
#include "framework/value.h"

#include <QRectF>
#include <QSize>
#include <QString>

namespace CeUtils {

/// Numbers are equal but for the rounding of the last digits, as in `qFuzzyCompare`: 0 equals
/// nothing but 0. All else has to be equal.
bool fuzzyEquals(const Juv::Value &a, const Juv::Value &b);

/// A crop array (x, y, width, height), rounded to that many decimals; zeros when it has another
/// length.
QRectF juvCropToQRectF(const Juv::ValueArray &crop, int decimals);
/// The crop that leaves the whole picture.
const Juv::ValueArray &fullImageRectArray();

/// Width by height, 0 for an empty size.
double aspectRatio(QSize size);
/// Whether a crop ratio is the picture's own, which 0 stands for too.
bool isOriginalAspectRatio(double ratio, QSize imageSize);

/// Whether these parameters correct the lens by a calibration module.
bool usesCalibration(const Juv::Dictionary &parameters);

} // namespace CeUtils

namespace OTCEUtils {

/// The text of one tag, empty when there is none.
QString getMetadataTagValue(const Juv::MetadataPtr &metadata, Juv::Metadata::TagId tag);

} // namespace OTCEUtils

/// How far the clock of a picture's date was ahead of UTC; 0 when unknown.
int metadataTimeZoneOffsetToUtcOffsetSeconds(const Juv::Metadata::TimeZoneOffset &offset);

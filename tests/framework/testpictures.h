#pragma once

#include "framework/image.h"

#include <QByteArray>
#include <QString>

#include <memory>
#include <utility>
#include <vector>

/// Pictures and files for tests.
namespace TestPictures {

/// Red grows to the right, green downwards; blue stays.
std::shared_ptr<Juv::PixelData> gradient(Juv::Size size,
                                         Juv::SampleType type = Juv::SampleType::kUInt8);

/// The mean difference of all samples, 0 to 255 whatever their type; 255 when the sizes differ.
double difference(const Juv::PixelData &a, const Juv::PixelData &b);

/// Writes EXIF, XMP and IPTC entries into a file, by the names that Exiv2 gives them.
void writeTags(const QString &path, const std::vector<std::pair<const char *, const char *>> &tags);
/// The text of one entry, empty when there is none.
QByteArray readTag(const QString &path, const char *key);

/// A raw file of a camera "Lumen One", whose sensor saw red on the left and blue on the right.
void writeDng(const QString &path, Juv::Size size);

QByteArray read(const QString &path);
void write(const QString &path, const QByteArray &bytes);

} // namespace TestPictures

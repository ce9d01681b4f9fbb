#pragma once

#include <QByteArray>
#include <QImage>
#include <QString>

/// Pictures that the tests of this folder work on.
namespace TestImages {

/// A black "F" on white, which looks different from every side.
QImage letterF();

/// Writes a JPEG whose orientation tag holds this number; 0 for none.
void saveJpeg(const QImage &image, const QString &path, int orientation = 0);

/// The mean difference of all samples, 0 to 255; 255 for pictures of different sizes.
double difference(const QImage &a, const QImage &b);

} // namespace TestImages

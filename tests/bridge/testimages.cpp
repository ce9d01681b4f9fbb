#include "testimages.h"

#include <QBuffer>
#include <QFile>
#include <QPainter>

QImage TestImages::letterF()
{
    QImage image(240, 160, QImage::Format_RGB888);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.fillRect(40, 20, 24, 120, Qt::black);
    painter.fillRect(40, 20, 120, 24, Qt::black);
    painter.fillRect(40, 70, 80, 24, Qt::black);
    return image;
}

void TestImages::saveJpeg(const QImage &image, const QString &path, int orientation)
{
    QBuffer jpeg;
    image.save(&jpeg, "JPEG", 95);
    QByteArray bytes = jpeg.data();
    if (orientation != 0) {
        QByteArray exif = QByteArray::fromHex("ffe100224578696600004949"
                                              "2a000800000001001201030001000000"
                                              "00000000"
                                              "00000000");
        exif[28] = char(orientation);
        bytes.insert(2, exif);
    }
    QFile file(path);
    if (file.open(QIODevice::WriteOnly))
        file.write(bytes);
}

double TestImages::difference(const QImage &a, const QImage &b)
{
    if (a.size() != b.size())
        return 255;
    const QImage first = a.convertToFormat(QImage::Format_Grayscale8);
    const QImage second = b.convertToFormat(QImage::Format_Grayscale8);
    double sum = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x)
            sum += std::abs(first.constScanLine(y)[x] - second.constScanLine(y)[x]);
    }
    return sum / a.width() / a.height();
}

#include "bridge/pixeldataptr.h"
#include "support/testsuite.h"

#include <QTest>

class TestPixelDataPtr : public QObject
{
    Q_OBJECT

private slots:
    void imagesKeepTheirPixels_data();
    void imagesKeepTheirPixels();
    void withoutPixels();
};

void TestPixelDataPtr::imagesKeepTheirPixels_data()
{
    QTest::addColumn<int>("layout");
    QTest::addColumn<QImage::Format>("format");
    QTest::newRow("as the screen") << 0 << QImage::Format_ARGB32_Premultiplied;
    QTest::newRow("24 bits") << 1 << QImage::Format_RGB888;
}

void TestPixelDataPtr::imagesKeepTheirPixels()
{
    QFETCH(int, layout);
    PixelDataPtr pixels(5, 3, Juv::SampleType::kUInt8, PixelLayout(layout));
    const std::weak_ptr<Juv::PixelData> alive = pixels;
    std::fill_n(static_cast<uchar *>(pixels->Buffer()), pixels->BytesPerLine() * 3, uchar(0xff));

    QImage image = pixels.qImageRef();
    QCOMPARE(image.constBits(), pixels->Buffer());
    pixels.reset();
    QTEST(image.format(), "format");
    QCOMPARE(image.pixelColor(4, 2), QColor(Qt::white));
    image = {};
    QVERIFY(alive.expired());
}

void TestPixelDataPtr::withoutPixels()
{
    QVERIFY(PixelDataPtr().qImageRef().isNull());
    const PixelDataPtr impossible(1 << 30, 1 << 30, Juv::SampleType::kUInt8, PixelLayout::Rgb24);
    QVERIFY(impossible->Status() != 0);
    QVERIFY(impossible.qImageRef().isNull());
}

TEST_CLASS(TestPixelDataPtr)
#include "tst_pixeldataptr.moc"

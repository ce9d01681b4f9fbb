#include "bridge/enginedictionary.h"
#include "bridge/enginekeys.h"
#include "bridge/imageorientation.h"
#include "bridge/juvimagewrapper.h"
#include "bridge/keystoningpoints.h"
#include "bridge/pixeldataptr.h"
#include "engine/agent.h"
#include "engine/testcamera.h"
#include "support/testsuite.h"
#include "testimages.h"

#include <QImageReader>
#include <QPainter>
#include <QTemporaryDir>
#include <QTest>

/// From the file to the screen: what the rooms below this one make together.
class TestRendering : public QObject
{
    Q_OBJECT

private slots:
    void picturesTurnAsTagged_data();
    void picturesTurnAsTagged();
    void tiltedGridBecomesPlumb_data();
    void tiltedGridBecomesPlumb();

private:
    CJuvImageWrapperPtr open(const QImage &stored, int orientationTag);

    QTemporaryDir m_folder;
};

namespace {

const QColor kMarkedLine(220, 0, 0);

QImage rendered(const CJuvImageWrapperPtr &picture, Juv::Dictionary corrections,
                ImageOrientation orientation)
{
    corrections.SetValueForKey(CeKeys::OutputOrientation, orientation.toString());
    Juv::Agent agent(picture->image());
    Juv::Target *target = agent.AddTarget(
        Juv::CorrectionMode::Preview,
        OTCEUtils::prepareEngineDictionary(corrections, picture->imageCategory(), {}));
    Juv::Size size;
    if (!target || !target->ComputeScaledOutputSize(0, size))
        return {};
    const PixelDataPtr pixels(size.width, size.height, Juv::SampleType::kUInt8,
                              PixelLayout::Default);
    return target->ComputeScaledOutputImage(*pixels, 0, nullptr) ? pixels.qImageRef() : QImage();
}

/// Each displayed pixel taken from where it lies in the stored picture.
QImage turnedByPoints(const QImage &stored, ImageOrientation orientation)
{
    QImage displayed(orientation.isTransposed() ? stored.size().transposed() : stored.size(),
                     stored.format());
    for (int y = 0; y < displayed.height(); ++y) {
        for (int x = 0; x < displayed.width(); ++x) {
            const QPointF from = orientation.mapNormalizedPoint(
                {(x + 0.5) / displayed.width(), (y + 0.5) / displayed.height()});
            displayed.setPixelColor(
                x, y,
                stored.pixelColor(int(from.x() * stored.width()), int(from.y() * stored.height())));
        }
    }
    return displayed;
}

/// A wall with lines all over it; one of the plumb ones is red.
QImage photoOfGrid(const TestCamera &camera)
{
    QImage photo(camera.canvas.width, camera.canvas.height, QImage::Format_RGB888);
    photo.fill(Qt::white);
    QPainter painter(&photo);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    const auto fill = [&](double x, double y, double width, double height) {
        QPolygonF corners;
        for (const Juv::PointD corner :
             {camera.see(x, y), camera.see(x + width, y), camera.see(x + width, y + height),
              camera.see(x, y + height)})
            corners << QPointF(corner.x, corner.y);
        painter.drawPolygon(corners);
    };
    painter.setBrush(QColor(Qt::lightGray));
    for (int i = -10; i <= 10; ++i) {
        fill(i * 0.1, -1, 0.004, 2);
        fill(-1, i * 0.1, 2, 0.004);
    }
    painter.setBrush(kMarkedLine);
    fill(0.2, -1, 0.01, 2);
    return photo;
}

/// Where the red line crosses these rows, on average.
double markedColumn(const QImage &image, int firstRow, int rows)
{
    double sum = 0;
    double weights = 0;
    for (int y = firstRow; y < firstRow + rows; ++y) {
        for (int x = 0; x < image.width(); ++x) {
            const QRgb pixel = image.pixel(x, y);
            const int redness = std::max(0, qRed(pixel) - qGreen(pixel) - 60);
            sum += double(x) * redness;
            weights += redness;
        }
    }
    return sum / weights;
}

/// Degrees from plumb.
double leanOfMarkedLine(const QImage &image)
{
    const int rows = image.height() / 10;
    const double shift =
        markedColumn(image, 0, rows) - markedColumn(image, image.height() - rows, rows);
    return std::atan2(shift, image.height() - rows) * 180 / M_PI;
}

int darkestOfBorder(const QImage &image)
{
    int darkest = 255;
    for (int y = 0; y < image.height(); ++y) {
        const bool isEdge = y == 0 || y == image.height() - 1;
        for (int x = 0; x < image.width(); x += isEdge ? 1 : image.width() - 1)
            darkest = std::min(darkest, qRed(image.pixel(x, y)));
    }
    return darkest;
}

} // namespace

CJuvImageWrapperPtr TestRendering::open(const QImage &stored, int orientationTag)
{
    const QString path = m_folder.filePath("picture.jpg");
    TestImages::saveJpeg(stored, path, orientationTag);
    return CJuvImageWrapper::createFromFile(path, CJuvImageWrapper::AskEngine,
                                            CJuvImageWrapper::LoadKind::Full,
                                            Juv::FileFormat::kJpeg);
}

void TestRendering::picturesTurnAsTagged_data()
{
    QTest::addColumn<int>("tag");
    for (int tag = 1; tag <= 8; ++tag)
        QTest::addRow("%d", tag) << tag;
}

void TestRendering::picturesTurnAsTagged()
{
    QFETCH(int, tag);
    const auto picture = open(TestImages::letterF(), tag);
    QVERIFY(picture);
    QImageReader reader(picture->filePath());
    reader.setAutoTransform(true);
    const QImage upright = reader.read();

    const auto orientation = ImageOrientation::fromImageWrapper(picture);
    const auto errorAfter = [&](ImageOrientation::Action action, const QImage &expected) {
        return TestImages::difference(rendered(picture, {}, orientation.transformed(action)),
                                      expected);
    };
    using Action = ImageOrientation::Action;
    QVERIFY(TestImages::difference(rendered(picture, {}, orientation), upright) < 2);
    QVERIFY(TestImages::difference(turnedByPoints(TestImages::letterF(), orientation), upright) <
            2);
    QVERIFY(errorAfter(Action::RotateRight, upright.transformed(QTransform().rotate(90))) < 2);
    QVERIFY(errorAfter(Action::RotateLeft, upright.transformed(QTransform().rotate(-90))) < 2);
    QVERIFY(errorAfter(Action::FlipHorizontally, upright.mirrored(true, false)) < 2);
    QVERIFY(errorAfter(Action::FlipVertically, upright.mirrored(false, true)) < 2);
}

void TestRendering::tiltedGridBecomesPlumb_data()
{
    QTest::addColumn<int>("tag");
    QTest::newRow("landscape") << 1;
    QTest::newRow("portrait") << 6;
}

void TestRendering::tiltedGridBecomesPlumb()
{
    QFETCH(int, tag);
    const ImageOrientation orientation(tag);
    TestCamera camera;
    camera.pitch = 12;
    camera.roll = -3;
    if (orientation.isTransposed())
        std::swap(camera.canvas.width, camera.canvas.height);
    const QImage seen = photoOfGrid(camera);
    const QImage stored = tag == 6 ? seen.transformed(QTransform().rotate(-90)) : seen;
    const auto picture = open(stored, tag);
    QVERIFY(picture);
    QVERIFY(std::abs(leanOfMarkedLine(rendered(picture, {}, orientation))) > 2);

    QList<QPointF> points;
    for (const auto &[x, y] : {std::pair(-0.1, -0.1), {0.1, -0.1}, {0.1, 0.1}, {-0.1, 0.1}}) {
        const Juv::PointD point = camera.see(x, y);
        points << orientation.mapNormalizedPoint(
            {point.x / camera.canvas.width, point.y / camera.canvas.height});
    }
    Juv::Dictionary corrections;
    corrections.SetValueForKey(CeKeys::CropActive, true);
    corrections.SetValueForKey(CeKeys::KeystoningActive, true);
    corrections.SetValueForKey(CeKeys::KeystoningMode, CeKeys::Rectangle);
    corrections.SetValueForKey(
        CeKeys::KeystoningPoints,
        CeUtils::keystoingPointsToArray(CeUtils::orderKeystoningPoints(points)));
    QVERIFY(CeUtils::hasValidKeystoningPoints(corrections, picture->actualSize()));

    const QImage straight = rendered(picture, corrections, orientation);
    QVERIFY(!straight.isNull());
    QVERIFY2(std::abs(leanOfMarkedLine(straight)) < 0.2,
             qPrintable(QString::number(leanOfMarkedLine(straight))));
    QVERIFY(darkestOfBorder(straight) > 150);
}

TEST_CLASS(TestRendering)
#include "tst_rendering.moc"

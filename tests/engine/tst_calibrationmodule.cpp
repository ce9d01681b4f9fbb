#include "engine/calibrationmodule.h"
#include "support/testsuite.h"

#include <QTemporaryDir>
#include <QTest>

#include <fstream>

using namespace Juv;

class TestCalibrationModule : public QObject
{
    Q_OBJECT

private slots:
    void load_data();
    void load();
    void fitsCapture_data();
    void fitsCapture();
};

namespace {

constexpr const char *kTwo = "Juv calibration module 1\r\n"
                             "[calibration]\n"
                             "body = ACME A1\n"
                             "lens = ACME 24-50mm F2.8\n"
                             "focal length = 24\n"
                             "radial = -0.05 0.01\n"
                             "\n"
                             "[calibration]\n"
                             "body=ACME A1\n"
                             "  focal length=50\n"
                             "  radial=0.002\n"
                             "odd radial = 0.0003\n";

} // namespace

void TestCalibrationModule::load_data()
{
    QTest::addColumn<QByteArray>("text");
    QTest::addColumn<int>("index");
    QTest::addColumn<double>("radial"); // of the square, 0 when the file is refused
    QTest::newRow("first") << QByteArray(kTwo) << 0 << -0.05;
    QTest::newRow("second") << QByteArray(kTwo) << 1 << 0.002;
    QTest::newRow("no third") << QByteArray(kTwo) << 2 << 0.0;
    QTest::newRow("foreign") << QByteArray("\x89PNG\r\n\x1a\n radial = 1") << 0 << 0.0;
    QTest::newRow("absurd") << QByteArray("Juv calibration module 1\n[calibration]\nradial = 1e9")
                            << 0 << 0.0;
    QTest::newRow("no numbers") << QByteArray(
                                       "Juv calibration module 1\n[calibration]\nradial = some")
                                << 0 << 0.0;
    QTest::newRow("empty") << QByteArray() << 0 << 0.0;
}

void TestCalibrationModule::load()
{
    QFETCH(QByteArray, text);
    QFETCH(int, index);
    QFETCH(double, radial);
    const QTemporaryDir folder;
    const std::string path = folder.filePath("lens.caf").toStdString();
    std::ofstream(path) << text.toStdString();
    CalibrationModule module(path, index);
    QCOMPARE(module.Load(), radial != 0);
    if (radial != 0)
        QCOMPARE(module.RadialCoefficients()[1], radial);
}

void TestCalibrationModule::fitsCapture_data()
{
    QTest::addColumn<QString>("model");
    QTest::addColumn<QString>("lens");
    QTest::addColumn<double>("focalLength");
    QTest::addColumn<double>("radial"); // of the square, 0 when nothing fits
    const QString zoom = "ACME 24-50mm F2.8";
    QTest::newRow("short") << "ACME A1" << zoom << 24.0 << -0.05;
    QTest::newRow("long") << "ACME A1" << zoom << 50.0 << 0.002;
    QTest::newRow("between") << "ACME A1" << zoom << 35.0 << 0.0;
    QTest::newRow("maker apart") << "A1" << zoom << 50.0 << 0.002;
    QTest::newRow("lens unknown") << "ACME A1" << QString() << 24.0 << -0.05;
    QTest::newRow("other body") << "ACME A2" << zoom << 24.0 << 0.0;
    QTest::newRow("other lens") << "ACME A1"
                                << "ACME 24mm F2" << 24.0 << 0.0;
}

void TestCalibrationModule::fitsCapture()
{
    QFETCH(QString, model);
    QFETCH(QString, lens);
    QFETCH(double, focalLength);
    QFETCH(double, radial);
    const QTemporaryDir folder;
    const std::string path = folder.filePath("lens.caf").toStdString();
    std::ofstream(path) << kTwo;
    CalibrationModule module(path);
    QVERIFY(module.Load());

    Exif exif;
    exif.SetValue("Exif.Image.Make", "ACME");
    exif.SetValue("Exif.Image.Model", model.toStdString());
    exif.SetValue("Exif.Photo.FocalLength", focalLength);
    if (!lens.isEmpty())
        exif.SetValue("Exif.Photo.LensModel", lens.toStdString());
    const Image image(nullptr, nullptr, nullptr, {30, 20});
    QCOMPARE(module.ValidateImage(exif, image), radial != 0);
    if (radial != 0)
        QCOMPARE(module.RadialCoefficients(&exif)[1], radial);
}

TEST_CLASS(TestCalibrationModule)
#include "tst_calibrationmodule.moc"

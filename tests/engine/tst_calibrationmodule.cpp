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
    void fitsOneCameraAndLens_data();
    void fitsOneCameraAndLens();
};

namespace {

constexpr const char *kTwo = "Juv calibration module 1\r\n"
                             "[calibration]\n"
                             "body = ACME A1\n"
                             "lens = ACME 24mm F2.8\n"
                             "focal length = 24\n"
                             "radial = -0.05 0.01\n"
                             "\n"
                             "[calibration]\n"
                             "  focal length=50\n"
                             "  radial=0.002\n";

} // namespace

void TestCalibrationModule::load_data()
{
    QTest::addColumn<QByteArray>("text");
    QTest::addColumn<int>("index");
    QTest::addColumn<double>("focalLength"); // 0 when the file is refused
    QTest::newRow("first") << QByteArray(kTwo) << 0 << 24.0;
    QTest::newRow("second") << QByteArray(kTwo) << 1 << 50.0;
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
    QFETCH(double, focalLength);
    const QTemporaryDir folder;
    const std::string path = folder.filePath("lens.caf").toStdString();
    std::ofstream(path) << text.toStdString();
    CalibrationModule module(path, index);
    QCOMPARE(module.Load(), focalLength > 0);
    QCOMPARE(module.FocalLength(), focalLength);
}

void TestCalibrationModule::fitsOneCameraAndLens_data()
{
    QTest::addColumn<QString>("model");
    QTest::addColumn<QString>("lens");
    QTest::addColumn<bool>("fits");
    QTest::newRow("the same") << "ACME A1"
                              << "ACME 24mm F2.8" << true;
    QTest::newRow("maker apart") << "A1"
                                 << "ACME 24mm F2.8" << true;
    QTest::newRow("lens not told") << "ACME A1" << QString() << true;
    QTest::newRow("other body") << "ACME A2"
                                << "ACME 24mm F2.8" << false;
    QTest::newRow("other lens") << "ACME A1"
                                << "ACME 35mm F2" << false;
}

void TestCalibrationModule::fitsOneCameraAndLens()
{
    QFETCH(QString, model);
    QFETCH(QString, lens);
    QFETCH(bool, fits);
    const QTemporaryDir folder;
    const std::string path = folder.filePath("lens.caf").toStdString();
    std::ofstream(path) << kTwo;
    CalibrationModule module(path);
    QVERIFY(module.Load());

    Exif exif;
    exif.SetValue("Exif.Image.Make", "ACME");
    exif.SetValue("Exif.Image.Model", model.toStdString());
    if (!lens.isEmpty())
        exif.SetValue("Exif.Photo.LensModel", lens.toStdString());
    const Image image(nullptr, nullptr, nullptr, {30, 20});
    QCOMPARE(module.ValidateImage(exif, image), fits);
}

TEST_CLASS(TestCalibrationModule)
#include "tst_calibrationmodule.moc"

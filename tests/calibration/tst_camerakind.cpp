#include "calibration/camerakind.h"
#include "calibration/capture.h"
#include "support/testsuite.h"

#include <QTest>

class TestCameraKind : public QObject
{
    Q_OBJECT

private slots:
    void knowsWhatIsStraight_data();
    void knowsWhatIsStraight();
    void knowsWhatIsShown_data();
    void knowsWhatIsShown();
};

void TestCameraKind::knowsWhatIsStraight_data()
{
    using Note = std::optional<bool>;
    QTest::addColumn<QByteArray>("mount");
    QTest::addColumn<bool>("isJpegOfCamera");
    QTest::addColumn<int>("year");
    QTest::addColumn<Note>("note");
    QTest::addColumn<bool>("isStraight");
    const auto row = [](const char *name, QByteArray mount, bool isJpeg, int year, Note note,
                        bool isStraight) {
        QTest::newRow(name) << mount << isJpeg << year << note << isStraight;
    };
    const Note none;
    row("compact or phone", "canonG12", true, 2012, none, true);
    row("no date", "canonG12", true, 0, none, true);
    row("old compact", "canonG5", true, 2004, none, false);
    row("raw file of a compact", "canonG12", false, 2012, none, false);
    row("Micro Four Thirds", "Micro 4/3 System", true, 2016, none, true);
    row("it has no choice", "Micro 4/3 System", true, 2016, false, true);
    row("mirrorless", "Fujifilm X", true, 2016, none, true);
    row("mirrorless, off", "Sony E", true, 2016, false, false);
    row("raw file, on", "Sony E", false, 2016, true, false);
    row("reflex", "Canon EF", true, 2016, none, false);
    row("reflex, on", "Nikon F AF", true, 2016, true, true);
    row("unknown", "", true, 2016, none, false);
}

void TestCameraKind::knowsWhatIsStraight()
{
    QFETCH(QByteArray, mount);
    QFETCH(bool, isJpegOfCamera);
    QFETCH(int, year);
    QFETCH(std::optional<bool>, note);
    QFETCH(bool, isStraight);
    const Capture capture{.year = year, .isJpegOfCamera = isJpegOfCamera, .notedCorrection = note};
    QCOMPARE(isStraightenedByCamera(capture, mount.constData()), isStraight);
}

void TestCameraKind::knowsWhatIsShown_data()
{
    QTest::addColumn<QByteArray>("mount");
    QTest::addColumn<double>("sensor");
    QTest::addColumn<double>("focalLength");
    QTest::addColumn<double>("onFilm");
    QTest::addColumn<double>("zoom");
    QTest::addColumn<bool>("isJpeg");
    QTest::addColumn<double>("shown");
    const auto row = [](const char *name, const char *mount, double sensor, double focalLength,
                        double onFilm, double zoom, bool isJpeg, double shown) {
        QTest::newRow(name) << QByteArray(mount) << sensor << focalLength << onFilm << zoom
                            << isJpeg << shown;
    };
    const char *const nikon = "Nikon F AF";
    const char *const fixed = "canonG12";
    row("full frame", nikon, 1, 50, 50, 1, true, 1);
    row("its DX mode", nikon, 1, 50, 75, 1, true, 1.5);
    row("its DX mode, raw", nikon, 1, 50, 75, 1, false, 1.5);
    row("its narrowest margin", nikon, 1, 50, 60, 1, true, 1.2);
    row("smaller sensor", nikon, 1.528, 50, 75, 1, true, 1.528);
    row("its margin", nikon, 1.528, 50, 100, 1, true, 2);
    row("rounded", nikon, 1.528, 4.5, 7, 1, true, 1.528);
    row("not told", nikon, 1.528, 50, 0, 1, true, 1.528);
    row("no focal length", nikon, 1.528, 0, 75, 1, true, 1.528);
    row("zoomed", nikon, 1, 50, 100, 2, true, 2);
    row("zoomed, not counted in", nikon, 1, 50, 50, 2, true, 2);
    row("zoomed DX mode", nikon, 1, 50, 150, 2, true, 3);
    row("raw file of a zoomed one", nikon, 1, 50, 100, 2, false, 1);
    row("compact", fixed, 4.63, 6.1, 28, 1, true, 4.63);
    row("compact, badly rounded", fixed, 4.63, 6.1, 35, 1, true, 4.63);
    row("compact, zoomed", fixed, 4.63, 30.5, 280, 2, true, 9.26);
}

void TestCameraKind::knowsWhatIsShown()
{
    QFETCH(QByteArray, mount);
    QFETCH(double, sensor);
    QFETCH(double, focalLength);
    QFETCH(double, onFilm);
    QFETCH(double, zoom);
    QFETCH(bool, isJpeg);
    const Capture capture{.focalLength = focalLength,
                          .focalLength35mm = onFilm,
                          .digitalZoom = zoom,
                          .isJpegOfCamera = isJpeg};
    QTEST(shownCropFactor(capture, mount.constData(), sensor), "shown");
}

TEST_CLASS(TestCameraKind)
#include "tst_camerakind.moc"

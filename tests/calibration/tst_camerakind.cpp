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

TEST_CLASS(TestCameraKind)
#include "tst_camerakind.moc"

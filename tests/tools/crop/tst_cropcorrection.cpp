#include "bridge/enginekeys.h"
#include "opencrop.h"
#include "support/testsuite.h"
#include "utils/settings.h"

#include <cmath>

class TestCropCorrection : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { JUV_NAMESPACE::CSettings().remove("CropCorrection"); }
    void savesWhatTheFrameShowed_data();
    void savesWhatTheFrameShowed();
    void openingChangesNothing();
};

void TestCropCorrection::savesWhatTheFrameShowed_data()
{
    QTest::addColumn<int>("orientation");
    QTest::addColumn<QString>("correction");
    for (int orientation = 1; orientation <= 8; ++orientation) {
        for (const char *correction : {"none", "perspective", "rotation"})
            QTest::addRow("%d, %s", orientation, correction) << orientation << correction;
    }
}

void TestCropCorrection::savesWhatTheFrameShowed()
{
    QFETCH(int, orientation);
    QFETCH(QString, correction);
    OpenCrop open(orientation, {600, 400});
    if (correction == "perspective")
        open.correct({{"KeystoningActive", true}, {"KeystoningUpDown", 30}});
    else if (correction == "rotation")
        open.correct({{"KeystoningActive", true},
                      {"KeystoningHorizonActive", true},
                      {"KeystoningHorizon", 10.0}});

    open.openTool();
    QVERIFY(open.items()->isVisible());
    open.act(UserActions::AdditionalControlTouched, "-1");
    const QImage whole = open.saved();
    QCOMPARE(QSizeF(whole.size()), open.scene.sceneRect().size());
    open.drag(open.rect().topLeft(), {whole.width() * 0.3, whole.height() * 0.4});
    open.drag(open.rect().bottomRight(), {whole.width() * 0.8, whole.height() * 0.7});
    const QRect frame = open.rect().toRect();
    QVERIFY(std::abs(frame.x() - whole.width() * 0.3) < 3);
    QVERIFY(std::abs(frame.bottom() - whole.height() * 0.7) < 3);

    open.apply();
    open.undo.createUndoCommand("Applied");
    const QImage cropped = open.saved();
    QVERIFY(std::abs(cropped.width() - frame.width()) <= 1);
    QVERIFY(std::abs(cropped.height() - frame.height()) <= 1);
    for (const QPointF place : {QPointF(0.02, 0.02), QPointF(0.95, 0.05), QPointF(0.1, 0.9)}) {
        const QPointF inWhole(frame.x() + place.x() * frame.width(),
                              frame.y() + place.y() * frame.height());
        QVERIFY(isNear(Opened::placeOf(cropped, place),
                       Opened::placeOf(whole, {inWhole.x() / whole.width(),
                                               inWhole.y() / whole.height()}),
                       0.012));
    }

    open.undo.undo();
    open.render();
    QVERIFY(open.items()->isVisible()); // the tool is open again
    QCOMPARE(open.rect().toRect(), frame);
    open.undo.redo();
    open.render();
    QVERIFY(!open.items()->isVisible());
    QCOMPARE(open.saved(), cropped);
}

void TestCropCorrection::openingChangesNothing()
{
    OpenCrop open;
    QVERIFY(!open.engine.isPictureChanged());
    open.openTool();
    QCOMPARE(open.rect(), open.scene.sceneRect());
    open.apply();
    QVERIFY(!open.engine.isPictureChanged());
    QCOMPARE(open.crop->cropType(), CropType::Automatic);
}

TEST_CLASS(TestCropCorrection)
#include "tst_cropcorrection.moc"

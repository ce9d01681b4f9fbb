#include "bridge/enginevalues.h"
#include "support/testsuite.h"

#include <QTest>

class TestEngineValues : public QObject
{
    Q_OBJECT

private slots:
    void cropRectangles();
    void aspectRatios();
    void timeZoneOffsets();
};

void TestEngineValues::cropRectangles()
{
    QCOMPARE(CeUtils::juvCropToQRectF({0.123456, 0.5, 0.25, 0.75}, 4),
             QRectF(0.1235, 0.5, 0.25, 0.75));
    QCOMPARE(CeUtils::juvCropToQRectF({0.1, 0.5, 0.25}, 4), QRectF());
}

void TestEngineValues::aspectRatios()
{
    QCOMPARE(CeUtils::aspectRatio({300, 200}), 1.5);
    QCOMPARE(CeUtils::aspectRatio({0, 10}), 0.0);
    QVERIFY(CeUtils::isOriginalAspectRatio(0, {300, 200}));
    QVERIFY(CeUtils::isOriginalAspectRatio(1.50004, {300, 200}));
    QVERIFY(!CeUtils::isOriginalAspectRatio(1.5001, {300, 200}));
}

void TestEngineValues::timeZoneOffsets()
{
    QCOMPARE(metadataTimeZoneOffsetToUtcOffsetSeconds({0, 2, 0, true}), 7200);
    QCOMPARE(metadataTimeZoneOffsetToUtcOffsetSeconds({1, 5, 30, true}), -19800);
    QCOMPARE(metadataTimeZoneOffsetToUtcOffsetSeconds({2, 5, 30, true}), 0);
    QCOMPARE(metadataTimeZoneOffsetToUtcOffsetSeconds({0, 2, 0, false}), 0);
}

TEST_CLASS(TestEngineValues)
#include "tst_enginevalues.moc"

#include "kit/sizestrings.h"
#include "support/testsuite.h"
#include "utils/settings.h"

#include <QTest>

using namespace JUV_NAMESPACE;

class TestSizeStrings : public QObject
{
    Q_OBJECT

private slots:
    void fileSizes_data();
    void fileSizes();
    void imageSizesFollowTheChosenUnit();
};

void TestSizeStrings::fileSizes_data()
{
    QTest::addColumn<qint64>("bytes");
    QTest::addColumn<QString>("text");
    QTest::newRow("bytes") << qint64(1024) << "1024B";
    QTest::newRow("first kilobytes") << qint64(1025) << "1.0KB";
    QTest::newRow("last kilobytes") << qint64(1048576) << "1024.0KB";
    QTest::newRow("megabytes") << qint64(1048577) << "1.0MB";
}

void TestSizeStrings::fileSizes()
{
    QFETCH(qint64, bytes);
    QTEST(fileSizeToString(bytes), "text");
}

void TestSizeStrings::imageSizesFollowTheChosenUnit()
{
    QCOMPARE(sizeToString({6000, 4000}), "6000 x 4000 px");
    CSettings().setValue("imageSizeUnits", 2);
    const QStringList centimetres = sizeToString({6000, 3000}).split(' ');
    CSettings().setValue("imageSizeUnits", 3);
    const QStringList millimetres = sizeToString({6000, 3000}).split(' ');
    CSettings().setValue("imageSizeUnits", 7);
    const QString unknown = sizeToString({6000, 4000});
    CSettings().remove("imageSizeUnits");

    QCOMPARE(centimetres.last(), "cm");
    QCOMPARE(millimetres.last(), "mm");
    QVERIFY(qAbs(centimetres.first().toDouble() * 10 - millimetres.first().toDouble()) <= 1);
    QCOMPARE(unknown, "6000 x 4000 ");
}

TEST_CLASS(TestSizeStrings)
#include "tst_sizestrings.moc"

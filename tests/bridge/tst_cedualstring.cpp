#include "bridge/enginekeys.h"
#include "support/testsuite.h"

#include <QHash>
#include <QTest>
#include <QVariant>

class TestDualString : public QObject
{
    Q_OBJECT

private slots:
    void keysFromTextEqualConstants();
    void travelsWhereQtTakesIt();
    void goesIntoDictionariesAsItIs();
};

void TestDualString::keysFromTextEqualConstants()
{
    const CCEDualString key(std::string("6_") + "Blades");
    QCOMPARE(key, CeKeys::SixBlades);
    QCOMPARE(qHash(key, 7), qHash(CeKeys::SixBlades, 7));
    QVERIFY(CCEDualString(std::string("barrel")) != CeKeys::Barrel);
    QCOMPARE(CCEDualString(std::string()), CCEDualString());
    QVERIFY(CCEDualString().toString().isNull());
}

void TestDualString::travelsWhereQtTakesIt()
{
    const QVariant variant = QVariant::fromValue(CeKeys::Barrel);
    QCOMPARE(variant.typeName(), "CCEDualString");
    QCOMPARE(variant, QVariant::fromValue(CCEDualString(std::string("Barrel"))));
    QCOMPARE(QVariant(5).value<CCEDualString>(), CCEDualString());
    QCOMPARE(QDebug::toString(CeKeys::Barrel), "\"Barrel\"");
}

void TestDualString::goesIntoDictionariesAsItIs()
{
    Juv::Dictionary dictionary;
    dictionary.SetValueForKey(CeKeys::DistortionType, CeKeys::Barrel);
    QVERIFY(dictionary.GetValueForKey("DistortionType") == "Barrel");
    QVERIFY(dictionary.GetValueForKey(CeKeys::DistortionType).AsString() == CeKeys::Barrel);
}

TEST_CLASS(TestDualString)
#include "tst_cedualstring.moc"

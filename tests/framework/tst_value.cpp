#include "framework/luaserializer.h"
#include "framework/value.h"
#include "support/testsuite.h"

#include <QTest>

#include <climits>
#include <limits>

using namespace Juv;

class TestValue : public QObject
{
    Q_OBJECT

private slots:
    void numbersConvertWithoutLoss_data();
    void numbersConvertWithoutLoss();
    void otherKindsDoNotConvert();
    void copiesAreIndependent();
    void numbersCompareByValue();
};

void TestValue::numbersConvertWithoutLoss_data()
{
    QTest::addColumn<double>("number");
    QTest::addColumn<bool>("fitsInt");
    QTest::addColumn<bool>("fitsUnsigned");

    QTest::newRow("whole") << 100.0 << true << true;
    QTest::newRow("negative") << -1.0 << true << false;
    QTest::newRow("fraction") << 1.5 << false << false;
    QTest::newRow("beyond int") << INT_MAX + 1.0 << false << true;
    QTest::newRow("beyond both") << UINT_MAX + 1.0 << false << false;
    QTest::newRow("no number") << std::numeric_limits<double>::quiet_NaN() << false << false;
}

void TestValue::numbersConvertWithoutLoss()
{
    QFETCH(double, number);
    const Value value(number);
    bool fitsInt = false;
    const int asInt = value.AsInt(&fitsInt);
    QTEST(fitsInt, "fitsInt");
    QCOMPARE(double(asInt), fitsInt ? number : 0.0);
    bool fitsUnsigned = false;
    const unsigned int asUnsigned = value.AsUnsignedInt(&fitsUnsigned);
    QTEST(fitsUnsigned, "fitsUnsigned");
    QCOMPARE(double(asUnsigned), fitsUnsigned ? number : 0.0);
}

void TestValue::otherKindsDoNotConvert()
{
    bool ok = true;
    QVERIFY(!Value(1).AsBool(&ok) && !ok);
    QCOMPARE(Value(true).AsInt(&ok), 0);
    QVERIFY(!ok);
    const Dictionary empty;
    const Value &absent = empty.GetValueForKey("nothing");
    QVERIFY(!absent.IsValid());
    QCOMPARE(absent.AsCStr(), "");
    QCOMPARE(absent.AsDictionary().Count(), size_t(0));
    QCOMPARE(ValueArray({1, 2})[2].IsValid(), false);
}

void TestValue::copiesAreIndependent()
{
    Dictionary original{{"list", ValueArray{1, 2}}, {"name", "a"}};
    Dictionary copy = original;
    ValueArray list = copy.GetValueForKey("list").AsValueArray();
    list.Append(3);
    copy.SetValueForKey("list", list);
    copy.SetValueForKey("itself", copy);
    copy.RemoveValueForKey("name");
    copy.RemoveValueForKey("nothing");
    QCOMPARE(original.StringRepr(), std::string(R"({list = {1, 2}, name = "a"})"));
    QCOMPARE(copy.StringRepr(),
             std::string(R"({itself = {list = {1, 2, 3}, name = "a"}, list = {1, 2, 3}})"));

    original.AddEntriesFromDictionary(copy);
    QCOMPARE(original.GetValueForKey("list").AsValueArray().Count(), size_t(3));
    QCOMPARE(original.GetValueForKey("name").AsString(), std::string("a"));
}

void TestValue::numbersCompareByValue()
{
    QVERIFY(Value(1) == Value(1.0));
    QVERIFY(Value(1u) == Value(1));
    QVERIFY(Value(-1) != Value(UINT_MAX));
    QVERIFY(Value(1) != Value(true));
    QVERIFY(Value("1") != Value(1));
    const Dictionary whole{{"a", ValueArray{0, Dictionary{{"b", 100}}}}};
    const Dictionary real{{"a", ValueArray{0.0, Dictionary{{"b", 100.0}}}}};
    QVERIFY(whole == real);
    QVERIFY(Dictionary() == Dictionary(std::initializer_list<Dictionary::Entry>{}));
}

TEST_CLASS(TestValue)
#include "tst_value.moc"

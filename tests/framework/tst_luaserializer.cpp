#include "framework/luaserializer.h"
#include "support/testsuite.h"

#include <QTest>

#include <climits>
#include <clocale>

using namespace Juv;

class TestLuaSerializer : public QObject
{
    Q_OBJECT

private slots:
    void roundTrip();
    void equalContentGivesEqualText();
    void reading_data();
    void reading();
    void nestingIsLimited();
    void invalidValuesAreNotWritten();
};

void TestLuaSerializer::roundTrip()
{
    std::setlocale(LC_NUMERIC, "de_DE.UTF-8"); // writes 0,5 where it is installed
    std::string bytes;
    for (int c = 0; c < 256; ++c)
        bytes += static_cast<char>(c);
    const Dictionary content{
        {"numbers", ValueArray{5.0, 0.1, -1e-300, 1.0 / 3, 1e22, INT_MIN, UINT_MAX, 7}},
        {"texts",
         ValueArray{"", "quote \" and \\", "two\r\nlines\t", "Häuser \xe2\x82\xac", bytes}},
        {"empty", ValueArray{ValueArray(), Dictionary(), true, false}},
        {"odd key \"]", Dictionary{{"", 1}, {"2nd", 2}}},
    };
    std::string text;
    QVERIFY(LuaSerializer().Write("Dictionary", content, text));
    std::setlocale(LC_NUMERIC, "C");

    const std::unique_ptr<Value> read = LuaSerializer().Read("Dictionary", text);
    QVERIFY2(read, text.c_str());
    QVERIFY2(*read == Value(content), read->StringRepr().c_str());
    const ValueArray numbers = read->AsDictionary().GetValueForKey("numbers").AsValueArray();
    QVERIFY(numbers[0].IsReal() && !numbers[7].IsReal());
}

void TestLuaSerializer::equalContentGivesEqualText()
{
    std::string first;
    std::string second;
    LuaSerializer().Write("x", Dictionary{{"a", 1}, {"B", 2}, {"c", 3}}, first);
    LuaSerializer().Write("x", Dictionary{{"c", 3}, {"B", 2}, {"a", 1}}, second);
    QCOMPARE(first, second);
}

void TestLuaSerializer::reading_data()
{
    QTest::addColumn<QByteArray>("text");
    QTest::addColumn<QByteArray>("value"); // empty when it can't be read

    QTest::newRow("by hand")
        << QByteArray("-- first\nother = 1;\nx = {\n  a = 'it\\'s', --[[ b = 2,\n ]]\n"
                      "  [\"c d\"] = [[long\n]]; e = {1., -2, .5e1,},\n}\n")
        << QByteArray(R"({a = "it's", ["c d"] = "long\n", e = {1.0, -2, 5.0}})");
    QTest::newRow("another name") << QByteArray("y = 1") << QByteArray();
    QTest::newRow("cut off") << QByteArray("x = {a = 1") << QByteArray();
    QTest::newRow("open text") << QByteArray("x = \"abc\\") << QByteArray();
    QTest::newRow("a call") << QByteArray("x = os.execute('true')") << QByteArray();
    QTest::newRow("an expression") << QByteArray("x = 1 + 1") << QByteArray();
    QTest::newRow("rest behind") << QByteArray("x = 1 }") << QByteArray();
    QTest::newRow("missing comma") << QByteArray("x = {1 2}") << QByteArray();
    QTest::newRow("keys and items") << QByteArray("x = {1, a = 2}") << QByteArray();
    QTest::newRow("too large a code") << QByteArray("x = '\\999'") << QByteArray();
    QTest::newRow("nothing") << QByteArray() << QByteArray();
}

void TestLuaSerializer::reading()
{
    QFETCH(QByteArray, text);
    const auto value = LuaSerializer().Read("x", text.toStdString());
    QTEST(QByteArray::fromStdString(value ? value->StringRepr() : ""), "value");
}

void TestLuaSerializer::nestingIsLimited()
{
    const auto nested = [](int depth) {
        return "x = " + std::string(depth, '{') + std::string(depth, '}');
    };
    QVERIFY(LuaSerializer().Read("x", nested(64)));
    QVERIFY(!LuaSerializer().Read("x", nested(65)));
    QVERIFY(!LuaSerializer().Read("x", nested(1'000'000)));
}

void TestLuaSerializer::invalidValuesAreNotWritten()
{
    std::string text = "before";
    QVERIFY(!LuaSerializer().Write("x", Value(), text));
    QVERIFY(!LuaSerializer().Write("x", ValueArray{1, Value()}, text));
    QCOMPARE(text, std::string("before"));
}

TEST_CLASS(TestLuaSerializer)
#include "tst_luaserializer.moc"

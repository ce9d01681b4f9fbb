#include "processing/picturecorrections.h"
#include "support/testsuite.h"

#include <QTest>

using Juv::Dictionary;

class TestPictureCorrections : public QObject
{
    Q_OBJECT

private slots:
    void linesUnderAHorizon_data();
    void linesUnderAHorizon();
};

void TestPictureCorrections::linesUnderAHorizon_data()
{
    QTest::addColumn<QList<Dictionary>>("steps");
    QTest::addColumn<double>("leaning");

    const Dictionary lines{{"KeystoningMode", "Parallel"},
                           {"KeystoningPoints", Juv::ValueArray{0.2, 0.2, 0.2, 0.8}}};
    const Dictionary found{{"KeystoningMode", "Auto"}, {"KeystoningAutoMode", "Full"}};
    const Dictionary linesOff{{"KeystoningMode", ""}};
    const auto horizon = [](double angle) {
        return Dictionary{{"KeystoningHorizonActive", true},
                          {"KeystoningHorizonAuto", false},
                          {"KeystoningHorizon", angle}};
    };
    const Dictionary automatic{{"KeystoningHorizonActive", true}, {"KeystoningHorizonAuto", true}};
    const Dictionary horizonOff{{"KeystoningHorizonActive", false},
                                {"KeystoningHorizonAuto", false},
                                {"KeystoningHorizon", 0.0}};
    const auto add = [](const char *name, const QList<Dictionary> &steps, double leaning) {
        QTest::newRow(name) << steps << leaning;
    };

    add("turned before", {horizon(5), lines}, 0);
    add("turned after", {lines, horizon(0), horizon(5)}, 5);
    add("turned before and after", {horizon(5), lines, horizon(8)}, 3);
    add("drawn anew", {horizon(5), lines, horizon(8), found}, 0);

    add("turned while lines are off", {lines, linesOff, horizon(0), horizon(5), lines}, 0);
    add("turned on while lines are off",
        {horizon(5), horizonOff, lines, linesOff, horizon(5), lines}, 0);
    add("turned on", {horizon(5), horizonOff, lines, horizon(5)}, 5);
    add("turned further while lines are off",
        {horizon(5), lines, linesOff, horizon(8), horizonOff, lines, horizon(8)}, 0);

    const QList<Dictionary> leaning{horizon(5), lines, horizon(8)};
    add("lines off and on", leaning + QList{linesOff, lines}, 3);
    add("horizon off and on", leaning + QList{horizonOff, horizon(8)}, 3);
    add("one in the other", leaning + QList{linesOff, horizonOff, horizon(8), lines}, 3);
    add("one after the other", leaning + QList{linesOff, horizonOff, lines, horizon(8)}, 3);

    add("automatic before", {automatic, lines, horizon(1)}, 1);
    add("automatic while lines are off",
        {horizon(5), lines, linesOff, automatic, lines, horizon(1)}, 1);
    add("all automatic", {horizon(5), found, automatic, horizon(1)}, 1);
}

// The engine turns corrected lines by the angle of the horizon less its base.
void TestPictureCorrections::linesUnderAHorizon()
{
    QFETCH(QList<Dictionary>, steps);
    Processing::PictureCorrections corrections;
    for (const Dictionary &step : steps)
        QVERIFY(corrections.add(step));
    const auto number = [&](const char *key) {
        return corrections.parameters.GetValueForKey(key).AsDouble();
    };
    QTEST(number("KeystoningHorizon") - number("KeystoningHorizonBase"), "leaning");
}

TEST_CLASS(TestPictureCorrections)
#include "tst_picturecorrections.moc"

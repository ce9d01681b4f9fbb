#include "support/testsuite.h"
#include "utils/loggerstate.h"

#include <QTest>

using namespace JUV_NAMESPACE;

class TestLog : public QObject
{
    Q_OBJECT

private slots:
    void linesWaitForTheLogger();
};

void TestLog::linesWaitForTheLogger()
{
    takeCollectedLines();
    const int *nothing = nullptr;
    QVERIFY(CHECK("here", !nothing));
    QVERIFY(!CHECK("here", nothing, "no number"));
    const CollectedLines lines = takeCollectedLines();
    QCOMPARE(lines.size(), size_t(1));
    QCOMPARE(lines.front().first, 'E');
    const QString text = QString::fromStdString(lines.front().second);
    QVERIFY2(text.startsWith("here: ASSERT 'nothing' failed in tst_log.cpp:"), qPrintable(text));
    QVERIFY(text.endsWith(": no number"));
}

TEST_CLASS(TestLog)
#include "tst_log.moc"

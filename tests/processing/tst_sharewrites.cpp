#include "processing/sharewrites.h"
#include "support/testsuite.h"

#include <QTest>

using namespace std::chrono_literals;

class TestShareWrites : public QObject
{
    Q_OBJECT

private slots:
    void whatHangsNeverReplacesNewerFiles();
};

void TestShareWrites::whatHangsNeverReplacesNewerFiles()
{
    std::promise<void> back;
    QStringList written;
    {
        Processing::ShareWrites writes;
        const auto hang = [&, isBack = back.get_future().share()] {
            isBack.wait();
            written << "old";
        };
        QVERIFY(!writes.write("/nas/a.jpg", hang, 10ms));
        QVERIFY(writes.write(
            "/nas/b.jpg", [&] { written << "other"; }, 1h));
        QVERIFY(!writes.write(
            "/nas/a.jpg", [&] { written << "new"; }, 10ms));
        back.set_value();
    }
    QCOMPARE(written, QStringList({"other", "old", "new"}));
}

TEST_CLASS(TestShareWrites)
#include "tst_sharewrites.moc"

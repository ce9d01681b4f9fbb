#include "loggedlines.h"
#include "support/testsuite.h"
#include "utils/runnableitem.h"

#include <QRandomGenerator>
#include <QSignalSpy>
#include <QTest>

#include <functional>
#include <stdexcept>

namespace {

class Item : public CQRunnableItem
{
public:
    explicit Item(std::function<bool(const Item &)> body) : m_body(std::move(body)) {}
    ~Item() override { stopAndWait(); }

    int stops = 0;

protected:
    bool doRun() override { return m_body(*this); }
    void doStopped() override { ++stops; }

private:
    const std::function<bool(const Item &)> m_body;
};

bool untilStopped(const Item &item)
{
    while (!item.stopRequired())
        QThread::yieldCurrentThread();
    return true;
}

} // namespace

class TestRunnableItem : public QObject
{
    Q_OBJECT

private slots:
    void reportsHowItEnded();
    void stopsOnce();
    void exceptionIsAFailure();
    void canBeDestroyedAtAnyMoment();
};

void TestRunnableItem::reportsHowItEnded()
{
    int starts = 0;
    QList<std::pair<bool, bool>> ends;
    const auto watch = [&](Item &item) {
        connect(&item, &Item::started, this, [&] { ++starts; });
        connect(&item, &Item::finished, this, [&](bool ok, bool stopped) {
            ends += {ok, stopped};
        });
    };
    Item quick([](const Item &) { return true; });
    watch(quick);
    quick.start();
    QTRY_COMPARE(ends, (QList<std::pair<bool, bool>>{{true, false}}));
    QCOMPARE(starts, 1);

    Item endless(untilStopped);
    watch(endless);
    endless.start();
    QTRY_VERIFY(endless.isStarted());
    endless.stop();
    endless.waitFinishBlocking();
    QTRY_COMPARE(ends.size(), 2);
    QCOMPARE(ends.last(), std::pair(true, true));
}

void TestRunnableItem::stopsOnce()
{
    bool ran = false;
    Item item([&](const Item &) { return ran = true; });
    const QSignalSpy wantsToStop(&item, &Item::wantsToStop);
    const QSignalSpy started(&item, &Item::started);
    item.stop();
    item.stop();
    QCOMPARE(wantsToStop.count(), 1);
    QCOMPARE(item.stops, 1);
    item.run();
    QVERIFY(!ran);
    QCOMPARE(started.count(), 0);
}

void TestRunnableItem::exceptionIsAFailure()
{
    loggedLines();
    Item item([](const Item &) -> bool { throw std::runtime_error("out of paper"); });
    QSignalSpy finished(&item, &Item::finished);
    item.run();
    QCOMPARE(finished.takeFirst(), QVariantList({false, false}));
    QCOMPARE(loggedLines(), QStringList("E CQRunnableItem::run: out of paper"));
    QVERIFY(item.isFinished());
}

void TestRunnableItem::canBeDestroyedAtAnyMoment()
{
    QThreadPool pool;
    pool.setMaxThreadCount(2);
    std::atomic<int> inside = 0;
    for (int round = 0; round < 500; ++round) {
        auto item = std::make_unique<Item>([&](const Item &self) {
            ++inside;
            const bool ok = untilStopped(self);
            --inside;
            return ok;
        });
        // More runs than threads: some are still queued.
        for (int i = 0; i < 3; ++i)
            item->start(&pool);
        QThread::usleep(QRandomGenerator::global()->bounded(300));
        item.reset();
        QCOMPARE(inside.load(), 0);
    }
}

TEST_CLASS(TestRunnableItem)
#include "tst_runnableitem.moc"

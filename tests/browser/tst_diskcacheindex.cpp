#include "browser/thumbnails/diskcacheindex.h"
#include "support/testsuite.h"

#include <QDataStream>
#include <QTest>

using namespace DiskCache;

class TestDiskCacheIndex : public QObject
{
    Q_OBJECT

private slots:
    void oldestGivesWay();
    void slotsAreUsedAgain();
    void rename();
    void readsWhatItWrote();
    void refusesWhatCantBe_data();
    void refusesWhatCantBe();
};

namespace {

QByteArray written(const IndexData &index)
{
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    index.writeTo(stream);
    return bytes;
}

bool read(IndexData &index, const QByteArray &bytes)
{
    QDataStream stream(bytes);
    return index.readFrom(stream);
}

} // namespace

void TestDiskCacheIndex::oldestGivesWay()
{
    IndexData index(2);
    const qint64 first = index.insert("a").offset;
    const qint64 second = index.insert("b").offset;
    QVERIFY(first != second);
    QCOMPARE(index.insert("c").offset, first);
    QVERIFY(!index.find("a"));
    QVERIFY(index.find("b"));
    QCOMPARE(index.insert("d").offset, second);

    IndexData single(1);
    single.insert("a");
    single.insert("b");
    single.insert("c"); // the slot of the only entry must not count as free
    QVERIFY(!single.find("b"));
    QCOMPARE(single.find("c")->offset, 0);
}

void TestDiskCacheIndex::slotsAreUsedAgain()
{
    IndexData index(10);
    index.insert("a");
    const qint64 freed = index.insert("b").offset;
    index.insert("c");
    QVERIFY(index.remove("b"));
    QVERIFY(!index.remove("b"));
    QCOMPARE(index.insert("d").offset, freed);
}

void TestDiskCacheIndex::rename()
{
    IndexData index(3);
    const qint64 offset = index.insert("old").offset;
    index.insert("taken");
    QVERIFY(index.rename("old", "taken"));
    QVERIFY(!index.find("old"));
    QCOMPARE(index.find("taken")->offset, offset);
    QVERIFY(!index.rename("old", "new"));
    QVERIFY(!index.rename("taken", "taken"));

    for (const char *key : {"1", "2", "3"}) // the renamed one is the oldest
        index.insert(key);
    QVERIFY(!index.find("taken"));
}

void TestDiskCacheIndex::readsWhatItWrote()
{
    IndexData index(3);
    for (const char *key : {"a", "b", "c"}) {
        IndexEntry &entry = index.insert(key);
        entry.byteSize = 1000;
        entry.crc = 0xfedcba98;
    }
    index.remove("b");

    IndexData copy(99);
    QVERIFY(read(copy, written(index)));
    QCOMPARE(copy.find("c")->crc, 0xfedcba98);
    QCOMPARE(copy.insert("d").offset, copy.slotSize()); // that of "b"
    copy.insert("e");
    QVERIFY(!copy.find("a")); // still three at most, and still the oldest first
    QVERIFY(copy.find("c"));
}

void TestDiskCacheIndex::refusesWhatCantBe_data()
{
    QTest::addColumn<int>("boundSize");
    QTest::addColumn<qint64>("slotSize");
    QTest::addColumn<qint64>("endOffset");
    QTest::addColumn<qint64>("offset");
    QTest::addColumn<qint64>("byteSize");
    QTest::addColumn<bool>("accepted");

    constexpr qint64 kSlot = 1000;
    QTest::newRow("sound") << 700 << kSlot << 2 * kSlot << kSlot << kSlot << true;
    QTest::newRow("huge images") << 5000 << kSlot << 2 * kSlot << kSlot << kSlot << false;
    QTest::newRow("huge slots") << 700 << (qint64(1) << 40) << (qint64(2) << 40)
                                << (qint64(1) << 40) << kSlot << false;
    QTest::newRow("more than its slot") << 700 << kSlot << 2 * kSlot << kSlot << kSlot + 1 << false;
    QTest::newRow("between slots") << 700 << kSlot << 2 * kSlot << kSlot / 2 << kSlot << false;
    QTest::newRow("before the file") << 700 << kSlot << 2 * kSlot << -kSlot << kSlot << false;
    QTest::newRow("behind the end") << 700 << kSlot << 2 * kSlot << 2 * kSlot << kSlot << false;
    QTest::newRow("in another's slot") << 700 << kSlot << 2 * kSlot << qint64(0) << kSlot << false;
    QTest::newRow("end behind the database")
        << 700 << kSlot << 9 * kSlot << kSlot << kSlot << false;
}

void TestDiskCacheIndex::refusesWhatCantBe()
{
    QFETCH(int, boundSize);
    QFETCH(qint64, slotSize);
    QFETCH(qint64, endOffset);
    QFETCH(qint64, offset);
    QFETCH(qint64, byteSize);
    QFETCH(bool, accepted);

    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    const auto writeEntry = [&](const char *key, qint64 place, qint64 size, qint64 time) {
        stream << QString(key) << place << size << qint64(0) << time << QByteArray() << qint32(0);
    };
    stream << QByteArray("JPG") << endOffset << qint32(3) << qint32(boundSize) << quint32(2);
    writeEntry("first", 0, 10, 1);
    writeEntry("second", offset, byteSize, 2);
    stream << QMap<qint64, QString>() << QList<qint64>() << slotSize;

    IndexData index(7);
    index.insert("kept");
    QCOMPARE(read(index, bytes), accepted);
    QCOMPARE(bool(index.find("kept")), !accepted);
    QVERIFY(!read(index, bytes.left(bytes.size() / 2)));
}

TEST_CLASS(TestDiskCacheIndex)
#include "tst_diskcacheindex.moc"

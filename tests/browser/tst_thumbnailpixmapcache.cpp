#include "browser/thumbnails/thumbnailpixmapcache.h"
#include "support/testsuite.h"

#include <QTest>

class TestThumbnailPixmapCache : public QObject
{
    Q_OBJECT

private slots:
    void oldestLeaves();
    void keptOnesStay();
    void growingEntry();
    void withoutPixels();
};

static CFileBrowserThumbnailPixmap thumbnail(int thousandPixels)
{
    return {QPixmap(thousandPixels * 10, 100), ThumbnailState::HiResLoaded};
}

/// For so many thousand pixels.
static CFileBrowserThumbnailPixmapCache cacheFor(int thousandPixels)
{
    return CFileBrowserThumbnailPixmapCache(
        qint64(thousandPixels * 1000 / CFileBrowserThumbnailPixmapCache::costFromBytesCount(1000)));
}

void TestThumbnailPixmapCache::oldestLeaves()
{
    auto cache = cacheFor(100);
    cache.insert("a", thumbnail(40));
    QTest::qSleep(2);
    cache.insert("b", thumbnail(50));
    QTest::qSleep(2);
    QVERIFY(cache.find("a")); // being looked at doesn't make it younger
    cache.insert("c", thumbnail(30));
    QVERIFY(!cache.find("a"));
    QVERIFY(cache.find("b") && cache.find("c"));
    QCOMPARE(cache.take("b").pixmap.width(), 500);
    cache.insert("d", thumbnail(70));
    QVERIFY(cache.find("c") && cache.find("d"));
}

void TestThumbnailPixmapCache::keptOnesStay()
{
    auto cache = cacheFor(100);
    cache.setKept({"a", "b"});
    for (const char *key : {"a", "b", "c", "d"})
        cache.insert(key, thumbnail(60));
    QVERIFY(cache.find("a") && cache.find("b"));
    QVERIFY(!cache.find("c"));
    cache.setKept({"b"});
    QVERIFY(!cache.find("a") && cache.find("b") && !cache.find("d"));
}

void TestThumbnailPixmapCache::growingEntry()
{
    auto cache = cacheFor(100);
    cache.insert("a", thumbnail(40));
    QTest::qSleep(2);
    cache.insert("b", thumbnail(50));
    cache.insert("a", thumbnail(60)); // the oldest, and the one that needs the room
    QCOMPARE(cache.find("a")->pixmap.width(), 600);
    QVERIFY(!cache.find("b"));
    cache.insert("a", {{}, ThumbnailState::NotLoaded});
    cache.insert("b", thumbnail(100)); // nothing is left of what "a" cost
    QVERIFY(cache.find("a") && cache.find("b"));
}

void TestThumbnailPixmapCache::withoutPixels()
{
    auto cache = cacheFor(100);
    cache.insert("", thumbnail(1));
    QVERIFY(!cache.find(""));
    cache.insert("a", thumbnail(30));
    cache.insert("huge", thumbnail(101));
    QVERIFY(cache.find("a"));
    QVERIFY(cache.find("huge")->pixmap.isNull());
    QCOMPARE(cache.find("huge")->state, ThumbnailState::HiResLoaded);
    QCOMPARE(cache.take("none").state, ThumbnailState::NotLoaded);
}

TEST_CLASS(TestThumbnailPixmapCache)
#include "tst_thumbnailpixmapcache.moc"

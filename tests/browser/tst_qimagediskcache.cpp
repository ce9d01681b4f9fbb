#include "browser/thumbnails/qimagediskcache.h"
#include "support/testsuite.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTest>

using DiskCache::CQImageDiskCache;

class TestQImageDiskCache : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void survivesARestart();
    void outdated();
    void largeImagesAreReduced();
    void tooManyBytes();
    void damagedImage();
    void damagedIndex();
    void readOnly();
    void rename();

private:
    QFileInfo file(const QString &name) const { return QFileInfo(m_folder->filePath(name)); }
    QString cacheFile(const QString &suffix) const;
    bool put(CQImageDiskCache &cache, const QString &name, const QVariant &userData = {});

    std::unique_ptr<QTemporaryDir> m_folder;
};

static QImage picture(QSize size, QColor colour = Qt::red)
{
    QImage image(size, QImage::Format_RGB888);
    image.fill(colour);
    return image;
}

void TestQImageDiskCache::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
    for (const char *name : {"a.jpg", "A.jpg", "b.jpg"}) {
        QFile file(m_folder->filePath(name));
        QVERIFY(file.open(QIODevice::WriteOnly));
    }
}

QString TestQImageDiskCache::cacheFile(const QString &suffix) const
{
    const QDir cache(m_folder->filePath("cache"));
    return cache.filePath(cache.entryList({"*." + suffix}).value(0));
}

bool TestQImageDiskCache::put(CQImageDiskCache &cache, const QString &name,
                              const QVariant &userData)
{
    return cache.put(picture({60, 40}), file(name), userData, file(name).lastModified());
}

void TestQImageDiskCache::survivesARestart()
{
    const QDir folder(m_folder->filePath("cache"));
    {
        CQImageDiskCache cache;
        QVERIFY(!cache.isValid());
        QVERIFY(cache.openOrCreateDiskCache(folder, 3));
        QVERIFY(put(cache, "a.jpg", "mine"));
    }
    CQImageDiskCache cache;
    QVERIFY(cache.openOrCreateDiskCache(folder, 3));
    const auto [image, userData] = cache.find(file("a.jpg"));
    QCOMPARE(image.size(), QSize(60, 40));
    QVERIFY(image.pixelColor(30, 20).red() > 240);
    QCOMPARE(userData, "mine");
    QVERIFY(cache.find(file("A.jpg")).image.isNull());
    QCOMPARE(QFile::permissions(cacheFile("idb")) & (QFile::ReadOther | QFile::WriteOther),
             QFile::Permissions());
}

void TestQImageDiskCache::outdated()
{
    CQImageDiskCache cache;
    QVERIFY(cache.openOrCreateDiskCache(m_folder->filePath("cache"), 3));
    QVERIFY(cache.put(picture({60, 40}), file("a.jpg"), {}, QDateTime::fromSecsSinceEpoch(1)));
    QVERIFY(cache.find(file("a.jpg")).image.isNull());
    QVERIFY(put(cache, "a.jpg"));
    QVERIFY(!cache.find(file("a.jpg")).image.isNull());
    QVERIFY(cache.remove(file("a.jpg")));
    QVERIFY(cache.find(file("a.jpg")).image.isNull());
}

void TestQImageDiskCache::largeImagesAreReduced()
{
    CQImageDiskCache cache;
    QVERIFY(cache.openOrCreateDiskCache(m_folder->filePath("cache"), 3));
    QTest::ignoreMessage(QtWarningMsg, QRegularExpression("bound size = 700.*1400 x 700"));
    QVERIFY(cache.put(picture({1400, 700}), file("a.jpg"), {}, file("a.jpg").lastModified()));
    QCOMPARE(cache.find(file("a.jpg")).image.size(), QSize(700, 350));
}

void TestQImageDiskCache::tooManyBytes()
{
    QImage noise = picture({700, 700});
    for (int i = 0; i < noise.sizeInBytes(); ++i)
        noise.bits()[i] = uchar(i * 2654435761u >> 13);
    CQImageDiskCache cache;
    QVERIFY(cache.openOrCreateDiskCache(m_folder->filePath("cache"), 3));
    QVERIFY(put(cache, "b.jpg"));
    QVERIFY(!cache.put(noise, file("a.jpg"), {}, file("a.jpg").lastModified()));
    QVERIFY(cache.find(file("a.jpg")).image.isNull());
    QVERIFY(!cache.find(file("b.jpg")).image.isNull());
}

void TestQImageDiskCache::damagedImage()
{
    CQImageDiskCache cache;
    QVERIFY(cache.openOrCreateDiskCache(m_folder->filePath("cache"), 3));
    QVERIFY(put(cache, "a.jpg"));
    QVERIFY(put(cache, "b.jpg"));
    {
        QFile database(cacheFile("idb"));
        QVERIFY(database.open(QIODevice::ReadWrite));
        database.seek(300);
        const char flipped = char(~database.read(1)[0]);
        database.seek(300);
        database.write(&flipped, 1);
    }
    QVERIFY(cache.find(file("a.jpg")).image.isNull());
    QVERIFY(!cache.find(file("b.jpg")).image.isNull());
    QVERIFY(!cache.remove(file("a.jpg"))); // it is dropped already
}

void TestQImageDiskCache::damagedIndex()
{
    CQImageDiskCache cache;
    QVERIFY(cache.openOrCreateDiskCache(m_folder->filePath("cache"), 3));
    QVERIFY(put(cache, "a.jpg"));
    cache.close();
    QFile index(cacheFile("idx"));
    QVERIFY(index.open(QIODevice::WriteOnly));
    index.write(QByteArray(500, '\xff'));
    index.close();
    QVERIFY(cache.openOrCreateDiskCache(m_folder->filePath("cache"), 3));
    QVERIFY(cache.find(file("a.jpg")).image.isNull());
    QVERIFY(put(cache, "a.jpg"));
    QVERIFY(!cache.find(file("a.jpg")).image.isNull());
}

void TestQImageDiskCache::readOnly()
{
    CQImageDiskCache cache;
    QVERIFY(!cache.openExistingDiskCacheReadOnly(m_folder->filePath("cache")));
    QVERIFY(cache.openOrCreateDiskCache(m_folder->filePath("cache"), 3));
    QVERIFY(put(cache, "a.jpg"));
    QVERIFY(cache.openExistingDiskCacheReadOnly(m_folder->filePath("cache")));
    QVERIFY(!cache.isWritable());
    QVERIFY(!cache.find(file("a.jpg")).image.isNull());
    QVERIFY(!put(cache, "b.jpg"));
}

void TestQImageDiskCache::rename()
{
    CQImageDiskCache cache;
    QVERIFY(cache.openOrCreateDiskCache(m_folder->filePath("cache"), 3));
    QVERIFY(put(cache, "a.jpg"));
    QVERIFY(QFile::rename(file("a.jpg").filePath(), file("c.jpg").filePath()));
    QVERIFY(cache.rename(file("a.jpg"), file("c.jpg")));
    QVERIFY(!cache.find(file("c.jpg")).image.isNull());
}

TEST_CLASS(TestQImageDiskCache)
#include "tst_qimagediskcache.moc"

#include "browser/thumbnails/memorybudget.h"
#include "browser/thumbnails/qimagediskcache.h"
#include "browser/thumbnails/thumbnailloader.h"
#include "framework/testpictures.h"
#include "platform/memory.h"
#include "support/testsuite.h"

#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

#include <atomic>
#include <thread>

using Loader = ThumbnailLoader;

class TestThumbnailLoader : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void rendered_data();
    void rendered();
    void withoutPreview();
    void fromDiskCache();
    void changedWhileStored();
    void changedWithoutANewTime();
    void tooLargeForAnyMemory();
    void memoryIsShared();
    void unreadable_data();
    void unreadable();
    void dropped();

private:
    QString path(const char *name) const { return m_folder->filePath(name); }
    /// Loads a thumbnail and answers it; the image is null when none came.
    CImageLoaderResult load(const QString &path, Loader::Level level = Loader::RenderedLevel);

    std::unique_ptr<QTemporaryDir> m_folder;
    DiskCache::CQImageDiskCache m_cache;
    std::unique_ptr<Loader> m_loader;
    int m_answers = 0; // of the loader
};

static ThumbnailSource source(const QString &path, const QString &key = "key")
{
    return {key, {{path, Juv::FileFormat::kJpeg}}};
}

/// Red on the left, blue on the right.
static void writePicture(const QString &path, QSize size = {1600, 800})
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    for (int y = 0; y < size.height(); ++y)
        std::fill_n(reinterpret_cast<QRgb *>(image.scanLine(y)) + size.width() / 2,
                    size.width() / 2, qRgb(0, 0, 255));
    QVERIFY(image.save(path, "JPG", 95));
}

void TestThumbnailLoader::init()
{
    m_loader.reset();
    m_folder = std::make_unique<QTemporaryDir>();
    QVERIFY(m_cache.openOrCreateDiskCache(m_folder->filePath("cache"), 10));
    m_loader = std::make_unique<Loader>();
    m_loader->setDiskCache(&m_cache);
    m_answers = 0;
    const auto count = [this] { ++m_answers; };
    connect(m_loader.get(), &Loader::exifImageLoaded, this, count);
    connect(m_loader.get(), &Loader::hiResImageLoaded, this, count);
    connect(m_loader.get(), &Loader::imageLoadFatalError, this, count);
    connect(m_loader.get(), &Loader::loadingCancelled, this, count);
    writePicture(path("a.jpg"));
}

CImageLoaderResult TestThumbnailLoader::load(const QString &path, Loader::Level level)
{
    QSignalSpy previews(m_loader.get(), &Loader::exifImageLoaded);
    QSignalSpy pictures(m_loader.get(), &Loader::hiResImageLoaded);
    m_loader->load(source(path), level);
    (void)QTest::qWaitFor([this, before = m_answers] { return m_answers > before; });
    const QSignalSpy &answer = pictures.isEmpty() ? previews : pictures;
    return answer.isEmpty() ? CImageLoaderResult() : answer[0][0].value<CImageLoaderResult>();
}

void TestThumbnailLoader::rendered_data()
{
    QTest::addColumn<QSize>("size");
    QTest::addColumn<QByteArray>("orientation");
    QTest::addColumn<QSize>("thumbnail");
    QTest::addColumn<QPoint>("red");

    QTest::newRow("large") << QSize(1600, 800) << QByteArray() << QSize(700, 350) << QPoint(9, 9);
    QTest::newRow("turned") << QSize(1600, 800) << QByteArray("6") << QSize(350, 700)
                            << QPoint(340, 9);
    QTest::newRow("small stays small")
        << QSize(200, 100) << QByteArray() << QSize(200, 100) << QPoint(9, 9);
}

void TestThumbnailLoader::rendered()
{
    QFETCH(QSize, size);
    QFETCH(QByteArray, orientation);
    QFETCH(QPoint, red);
    writePicture(path("a.jpg"), size);
    if (!orientation.isEmpty())
        TestPictures::writeTags(path("a.jpg"),
                                {{"Exif.Image.Orientation", orientation.constData()}});
    const CImageLoaderResult result = load(path("a.jpg"));
    QTEST(result.image.size(), "thumbnail");
    QVERIFY(result.image.pixelColor(red).red() > 200);
    QCOMPARE(result.key, "key");
    QCOMPARE(result.fileInfo.filePath(), path("a.jpg"));
}

void TestThumbnailLoader::withoutPreview()
{
    QSignalSpy errors(m_loader.get(), &Loader::imageLoadFatalError);
    const CImageLoaderResult result = load(path("a.jpg"), Loader::PreviewLevel);
    QCOMPARE(result.key, "key");
    QVERIFY(result.image.isNull());
    QVERIFY(errors.isEmpty());
}

void TestThumbnailLoader::fromDiskCache()
{
    QVERIFY(!load(path("a.jpg")).image.isNull());
    QSignalSpy pictures(m_loader.get(), &Loader::hiResImageLoaded);
    const QImage preview = load(path("a.jpg"), Loader::PreviewLevel).image;
    QCOMPARE(preview.width(), 700); // though the file holds no preview
    QCOMPARE(pictures.size(), 1);
}

void TestThumbnailLoader::changedWhileStored()
{
    QVERIFY(!load(path("a.jpg")).image.isNull());
    writePicture(path("a.jpg"), {1600, 1600});
    QFile file(path("a.jpg"));
    QVERIFY(file.open(QIODevice::ReadWrite));
    QVERIFY(file.setFileTime(QDateTime::currentDateTime().addSecs(5),
                             QFileDevice::FileModificationTime));
    file.close();
    QCOMPARE(load(path("a.jpg")).image.size(), QSize(700, 700));
}

/// As when a backup is copied back.
void TestThumbnailLoader::changedWithoutANewTime()
{
    const QDateTime time = QFileInfo(path("a.jpg")).lastModified();
    QVERIFY(!load(path("a.jpg")).image.isNull());
    writePicture(path("a.jpg"), {1600, 1600});
    QFile file(path("a.jpg"));
    QVERIFY(file.open(QIODevice::ReadWrite) &&
            file.setFileTime(time, QFileDevice::FileModificationTime));
    file.close();
    QCOMPARE(load(path("a.jpg")).image.size(), QSize(700, 700));
}

void TestThumbnailLoader::tooLargeForAnyMemory()
{
    QByteArray tiff("II*\0\x08\0\0\0", 8);
    const auto append = [&tiff](auto number) {
        tiff.append(reinterpret_cast<const char *>(&number), sizeof(number));
    };
    constexpr std::pair<quint16, quint32> kTags[] = {{256, 2'000'000}, {257, 2'000'000}, {258, 8},
                                                     {259, 1},         {262, 2},         {273, 8},
                                                     {277, 3},         {278, 2'000'000}, {279, 1}};
    append(quint16(std::size(kTags)));
    for (const auto &[tag, value] : kTags) {
        append(tag);
        append(quint16(4)); // a whole number
        append(quint32(1));
        append(value);
    }
    append(quint32(0));
    TestPictures::write(path("a.tif"), tiff);

    QSignalSpy errors(m_loader.get(), &Loader::imageLoadFatalError);
    const CImageLoaderResult result = load(path("a.tif"));
    QCOMPARE(result.key, "key");
    QVERIFY(result.image.isNull());
    QVERIFY(errors.isEmpty());
}

void TestThumbnailLoader::memoryIsShared()
{
    const auto take = [](qint64 bytes, bool isWanted = true) {
        return MemoryShare::take(bytes, [=] { return !isWanted; });
    };
    auto first = take(freeMemory() / 3);
    QVERIFY(first);
    QVERIFY(!take(freeMemory() / 3, false));
    std::atomic<bool> isTaken = false;
    const std::jthread other([&] { isTaken = bool(take(freeMemory() / 3)); });
    QTest::qSleep(200);
    QVERIFY(!isTaken);
    first.reset();
    QTRY_VERIFY(isTaken);
}

void TestThumbnailLoader::unreadable_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<Loader::Level>("level");
    QTest::newRow("missing") << QByteArray("none.jpg") << Loader::RenderedLevel;
    QTest::newRow("missing, for its preview") << QByteArray("none.jpg") << Loader::PreviewLevel;
    QTest::newRow("no picture") << QByteArray("text.jpg") << Loader::RenderedLevel;
}

void TestThumbnailLoader::unreadable()
{
    QFETCH(QByteArray, name);
    QFETCH(Loader::Level, level);
    TestPictures::write(path("text.jpg"), "this is no picture");
    QSignalSpy errors(m_loader.get(), &Loader::imageLoadFatalError);
    QVERIFY(load(path(name), level).image.isNull());
    QVERIFY(!errors.isEmpty());
    QCOMPARE(errors[0][2], "key");
}

void TestThumbnailLoader::dropped()
{
    constexpr int kRequests = 200;
    m_loader->setDiskCache(nullptr);
    for (int i = 0; i < kRequests; ++i)
        m_loader->load(source(path("a.jpg"), QString::number(i)), Loader::RenderedLevel);
    const QStringList dropped = m_loader->dropWaiting(
        Loader::RenderedLevel, [](const QString &key) { return key.toInt() >= 100; });
    QCOMPARE(dropped.size(), 100);
    m_loader->cancelRunning(Loader::RenderedLevel);
    QTRY_COMPARE(m_answers, kRequests - dropped.size());
}

TEST_CLASS(TestThumbnailLoader)
#include "tst_thumbnailloader.moc"

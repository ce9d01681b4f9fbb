#include "browser/thumbnails/memorybudget.h"
#include "browser/thumbnails/qimagediskcache.h"
#include "browser/thumbnails/thumbnailloader.h"
#include "framework/memory.h"
#include "framework/testpictures.h"
#include "support/testsuite.h"

#include <QSemaphore>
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
    void hangingOnesHoldNothingUp();

private:
    struct Answer
    {
        enum Kind { None, Preview, Picture, Error } kind = None;
        CImageLoaderResult result;
    };

    QString path(const char *name) const { return m_folder->filePath(name); }
    Answer load(const QString &path, Loader::Level level = Loader::RenderedLevel);
    /// Leaves the rendered thumbnail in the disk cache.
    void store(const QString &path);

    std::unique_ptr<QTemporaryDir> m_folder;
    DiskCache::CQImageDiskCache m_cache;
    std::unique_ptr<Loader> m_loader;
    QList<Answer> m_answers; // as they reach this thread; a spy would be filled by the loader's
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
    m_answers.clear();
    Loader *const loader = m_loader.get(); // takes what it still has to say with it
    const auto keepAs = [this](Answer::Kind kind) {
        return [=, this](const CImageLoaderResult &result) { m_answers.append({kind, result}); };
    };
    connect(loader, &Loader::exifImageLoaded, loader, keepAs(Answer::Preview));
    connect(loader, &Loader::hiResImageLoaded, loader, keepAs(Answer::Picture));
    connect(
        loader, &Loader::imageLoadFatalError, loader,
        [keep = keepAs(Answer::Error)](const QFileInfo &file, const QString &, const QString &key) {
            keep({key, file, {}, {}});
        });
    connect(loader, &Loader::loadingCancelled, loader, [this] { m_answers.append(Answer()); });
    writePicture(path("a.jpg"));
}

TestThumbnailLoader::Answer TestThumbnailLoader::load(const QString &path, Loader::Level level)
{
    m_answers.clear();
    m_loader->load(source(path), level);
    return QTest::qWaitFor([this] { return !m_answers.isEmpty(); }) ? m_answers.first() : Answer();
}

void TestThumbnailLoader::store(const QString &path)
{
    QCOMPARE(load(path).kind, Answer::Picture);
    QTRY_VERIFY(!m_cache.find(QFileInfo(path)).image.isNull()); // comes after the answer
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
    const CImageLoaderResult result = load(path("a.jpg")).result;
    QTEST(result.image.size(), "thumbnail");
    QVERIFY(result.image.pixelColor(red).red() > 200);
    QCOMPARE(result.key, "key");
    QCOMPARE(result.fileInfo.filePath(), path("a.jpg"));
}

void TestThumbnailLoader::withoutPreview()
{
    const Answer answer = load(path("a.jpg"), Loader::PreviewLevel);
    QCOMPARE(answer.kind, Answer::Preview);
    QCOMPARE(answer.result.key, "key");
    QVERIFY(answer.result.image.isNull());
}

void TestThumbnailLoader::fromDiskCache()
{
    store(path("a.jpg"));
    const Answer answer = load(path("a.jpg"), Loader::PreviewLevel);
    QCOMPARE(answer.kind, Answer::Picture);
    QCOMPARE(answer.result.image.width(), 700); // though the file holds no preview
}

void TestThumbnailLoader::changedWhileStored()
{
    store(path("a.jpg"));
    writePicture(path("a.jpg"), {1600, 1600});
    QFile file(path("a.jpg"));
    QVERIFY(file.open(QIODevice::ReadWrite));
    QVERIFY(file.setFileTime(QDateTime::currentDateTime().addSecs(5),
                             QFileDevice::FileModificationTime));
    file.close();
    QCOMPARE(load(path("a.jpg")).result.image.size(), QSize(700, 700));
}

/// As when a backup is copied back.
void TestThumbnailLoader::changedWithoutANewTime()
{
    const QDateTime time = QFileInfo(path("a.jpg")).lastModified();
    store(path("a.jpg"));
    writePicture(path("a.jpg"), {1600, 1600});
    QFile file(path("a.jpg"));
    QVERIFY(file.open(QIODevice::ReadWrite) &&
            file.setFileTime(time, QFileDevice::FileModificationTime));
    file.close();
    QCOMPARE(load(path("a.jpg")).result.image.size(), QSize(700, 700));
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

    const Answer answer = load(path("a.tif"));
    QCOMPARE(answer.kind, Answer::Picture);
    QCOMPARE(answer.result.key, "key");
    QVERIFY(answer.result.image.isNull());
}

void TestThumbnailLoader::memoryIsShared()
{
    const auto take = [](qint64 bytes, bool isWanted = true) {
        return MemoryShare::take(bytes, [=] { return !isWanted; });
    };
    auto first = take(Juv::FreeMemory() / 3);
    QVERIFY(first);
    QVERIFY(!take(Juv::FreeMemory() / 3, false));
    std::atomic<bool> isTaken = false;
    const std::jthread other([&] { isTaken = bool(take(Juv::FreeMemory() / 3)); });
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
    const Answer answer = load(path(name), level);
    QCOMPARE(answer.kind, Answer::Error);
    QCOMPARE(answer.result.key, "key");
}

void TestThumbnailLoader::dropped()
{
    constexpr int kRequests = 200;
    m_loader->setDiskCache(nullptr);
    auto memory = MemoryShare::take(Juv::FreeMemory() / 3, [] { return false; }); // holds them up
    QVERIFY(memory);
    for (int i = 0; i < kRequests; ++i)
        m_loader->load(source(path("a.jpg"), QString::number(i)), Loader::RenderedLevel);
    const QStringList dropped = m_loader->dropWaiting(
        Loader::RenderedLevel, [](const QString &key) { return key.toInt() >= 100; });
    QCOMPARE(dropped.size(), 100);
    m_loader->cancelRunning(Loader::RenderedLevel);
    memory.reset();
    QTRY_COMPARE(m_answers.size(), kRequests - dropped.size());
}

void TestThumbnailLoader::hangingOnesHoldNothingUp()
{
    QSemaphore hanging;
    QSemaphore mayGoOn;
    const auto hang = connect(m_loader.get(), &Loader::exifImageLoaded, [&] {
        hanging.release();
        mayGoOn.acquire();
    });
    const int all = std::max(1, QThread::idealThreadCount() - 1);
    for (int i = 0; i < all; ++i)
        m_loader->load(source(path("a.jpg")), Loader::PreviewLevel);
    hanging.acquire(all);
    QTRY_COMPARE(m_answers.size(), all);
    disconnect(hang);

    m_loader->startAfresh();
    const Answer answer = load(path("a.jpg"));
    mayGoOn.release(all);
    m_loader->stop();
    QCOMPARE(answer.kind, Answer::Picture);
}

TEST_CLASS(TestThumbnailLoader)
#include "tst_thumbnailloader.moc"

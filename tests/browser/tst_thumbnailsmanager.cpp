#include "browser/files/filescollectionlist.h"
#include "browser/thumbnails/qimagediskcache.h"
#include "browser/thumbnails/thumbnailsmanager.h"
#include "photofolder.h"
#include "support/testsuite.h"

#include <QSignalSpy>
#include <QTest>

using State = ThumbnailState;
using Manager = CThumbnailsManager;

class TestThumbnailsManager : public QObject
{
    Q_OBJECT

private slots:
    void previewsComeBeforeRenderedOnes();
    void changedFilesAreLoadedAgain();
    void unreadableFilesAreAskedForOnce();
    void hiddenViewsLoadNothing();
    void removedItemsAreForgotten();
};

namespace {

/// A list with one picture, and its thumbnails.
struct OnePicture
{
    OnePicture() : path(folder.add("a.jpg"))
    {
        read();
        item = list.at(0);
    }
    void read()
    {
        list.receiveFile(QFileInfo(path), {});
        list.approvePending();
    }
    State state() const { return manager.getPixmapFromMemCache(item->key()).state; }
    /// Paints until the thumbnail gets there.
    bool reaches(State wanted)
    {
        return QTest::qWaitFor([&] { return manager.queryPixmap(*item).state == wanted; }, 30000);
    }
    QColor color() const
    {
        const QImage image = manager.getPixmapFromMemCache(item->key()).pixmap.toImage();
        return image.isNull() ? QColor() : image.pixelColor(image.rect().center());
    }

    const PhotoFolder folder;
    const QString path;
    CFilesCollectionList list{{Juv::FileFormat::kJpeg}};
    Manager manager{list};
    CFileItemPtr item;
};

} // namespace

void TestThumbnailsManager::previewsComeBeforeRenderedOnes()
{
    OnePicture picture;
    QSignalSpy loaded(&picture.manager, &Manager::pixmapLoaded);
    QSignalSpy permitted(&picture.manager, &Manager::processingPermissionsHasChanged);
    QCOMPARE(picture.state(), State::NotLoaded);
    QCOMPARE(picture.manager.queryPixmap(*picture.item).state, State::LowResRequested);
    QVERIFY(loaded.wait());
    QCOMPARE(loaded.first().first().toInt(), 0);
    QCOMPARE(picture.state(), State::LowResLoaded);

    // The next step has to wait for a pause, which is told.
    QTRY_COMPARE(permitted.size(), 1);
    QCOMPARE(picture.manager.queryPixmap(*picture.item).state, State::HiResRequested);
    QTRY_COMPARE(picture.state(), State::HiResLoaded);
    QVERIFY(picture.color().red() > 200);
}

void TestThumbnailsManager::changedFilesAreLoadedAgain()
{
    OnePicture picture;
    QVERIFY(picture.reaches(State::HiResLoaded));
    picture.folder.add("a.jpg", Qt::blue);
    picture.manager.invalidateItem(*picture.item);
    QCOMPARE(picture.state(), State::OutOfDate);
    QVERIFY(picture.color().red() > 200); // the old one stays until there is a new one
    QVERIFY(picture.reaches(State::HiResLoaded));
    QVERIFY(picture.color().blue() > 200);
}

void TestThumbnailsManager::unreadableFilesAreAskedForOnce()
{
    OnePicture picture;
    TestPictures::write(picture.path, "no picture any more");
    QVERIFY(picture.reaches(State::Unsupported));

    picture.manager.invalidateItem(*picture.item);
    QVERIFY(QFile::remove(picture.path));
    QVERIFY(picture.reaches(State::LowResRequested));
    QTRY_COMPARE(picture.state(), State::NotLoaded);
}

void TestThumbnailsManager::hiddenViewsLoadNothing()
{
    OnePicture picture;
    picture.manager.queryPixmap(*picture.item);
    QVERIFY(picture.manager.setProcessingPermissions({}));
    QVERIFY(!picture.manager.setProcessingPermissions({}));
    QTRY_VERIFY(picture.state() != State::LowResRequested);
    const State state = picture.state();
    QCOMPARE(picture.manager.queryPixmap(*picture.item).state, state);
    picture.manager.setProcessingPermissions({Manager::LowResLoading | Manager::HiResLoading});
    QVERIFY(picture.reaches(State::HiResLoaded));
}

void TestThumbnailsManager::removedItemsAreForgotten()
{
    OnePicture picture;
    DiskCache::CQImageDiskCache diskCache;
    QVERIFY(diskCache.openOrCreateDiskCache(QDir(picture.folder.path()), 10));
    picture.manager.setDiskCache(&diskCache);
    QVERIFY(picture.reaches(State::HiResLoaded));
    const QFileInfo file(picture.path);
    QTRY_VERIFY(!diskCache.find(file).image.isNull());

    picture.manager.forgetItem(*picture.item, true);
    QCOMPARE(picture.state(), State::NotLoaded);
    QVERIFY(diskCache.find(file).image.isNull());
    picture.manager.clearAndStopAllRequests();
}

TEST_CLASS(TestThumbnailsManager)
#include "tst_thumbnailsmanager.moc"

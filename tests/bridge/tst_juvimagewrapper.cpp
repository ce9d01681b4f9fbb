#include "bridge/imageorientation.h"
#include "bridge/juvimagewrapper.h"
#include "support/testsuite.h"
#include "support/withshare.h"
#include "testimages.h"

#include <QColorSpace>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using Juv::FileFormat;
using Kind = CJuvImageWrapper::LoadKind;

class TestJuvImageWrapper : public QObject
{
    Q_OBJECT

private slots:
    void refusalsAreExplained_data();
    void refusalsAreExplained();
    void cancelledLoadingNeedsNoExplanation();
    void smallerForThumbnails();
    void picturesFromBuffers();
    void buffersOfUnusableSize();
    void metadataOfAnotherFile();
    void metadataOnASilentShare();

private:
    QString pictureFile(const QString &name, QSize size = {40, 32}, int orientation = 0);

    QTemporaryDir m_folder;
};

QString TestJuvImageWrapper::pictureFile(const QString &name, QSize size, int orientation)
{
    const QString path = m_folder.filePath(name);
    TestImages::saveJpeg(TestImages::letterF().scaled(size), path, orientation);
    return path;
}

void TestJuvImageWrapper::refusalsAreExplained_data()
{
    QTest::addColumn<QSize>("size");
    QTest::addColumn<QString>("reason");
    QTest::newRow("smallest") << QSize(32, 32) << "";
    QTest::newRow("too narrow") << QSize(31, 200)
                                << "This image is too small. Each side must have at least 32 "
                                   "pixels.";
    QTest::newRow("no picture") << QSize()
                                << "Sorry, but this file type is not supported. Please, try again.";
}

void TestJuvImageWrapper::refusalsAreExplained()
{
    QFETCH(QSize, size);
    QString reason = "from before";
    const auto picture = CJuvImageWrapper::createFromFile(
        pictureFile("a.jpg", size), {}, Kind::Full, FileFormat::kJpeg, nullptr, &reason);
    QTEST(reason, "reason");
    QCOMPARE(picture != nullptr, reason.isEmpty());
}

void TestJuvImageWrapper::cancelledLoadingNeedsNoExplanation()
{
    Juv::Progress progress;
    progress.Cancel();
    QString reason;
    QVERIFY(!CJuvImageWrapper::createFromFile(pictureFile("a.jpg"), {}, Kind::Full,
                                              FileFormat::kJpeg, &progress, &reason));
    QVERIFY(reason.isEmpty());
}

void TestJuvImageWrapper::smallerForThumbnails()
{
    const auto picture =
        CJuvImageWrapper::createFromFile(pictureFile("large.jpg", {800, 600}), {}, Kind::Full,
                                         FileFormat::kJpeg, nullptr, nullptr, 150);
    QCOMPARE(picture->image()->Pixels()->Width(), 200);
    QCOMPARE(picture->actualSize(), QSize(800, 600));
}

void TestJuvImageWrapper::picturesFromBuffers()
{
    const auto pixels = std::make_shared<std::array<quint16, 3 * 2 * 3>>();
    pixels->back() = 0x1234;
    const QByteArray profile = QColorSpace(QColorSpace::AdobeRgb).iccProfile();
    const std::vector<char> icc(profile.begin(), profile.end());
    const std::string xmp =
        "<x:xmpmeta xmlns:x='adobe:ns:meta/'><rdf:RDF "
        "xmlns:rdf='http://www.w3.org/1999/02/22-rdf-syntax-ns#'><rdf:Description rdf:about='' "
        "xmlns:tiff='http://ns.adobe.com/tiff/1.0/' tiff:Model='From XMP'/></rdf:RDF></x:xmpmeta>";

    const auto modelOf = [](const CJuvImageWrapperPtr &picture) {
        const auto item = picture->effectiveMetadata()->GetTagItem(Juv::Metadata::TagId::kModel);
        return item ? std::get<std::string>(*item) : std::string();
    };

    const auto withXmp = CJuvImageWrapper::fromBuffer(pixels, {3, 2}, 16, xmp, icc, "/gone.psd");
    QVERIFY(withXmp);
    QCOMPARE(withXmp->actualSize(), QSize(3, 2));
    QCOMPARE(withXmp->image()->GetColorSpace()->IccBytes(), icc);
    QCOMPARE(withXmp->image()->Pixels()->Buffer(), pixels.get());
    QCOMPARE(modelOf(withXmp), std::string("From XMP"));

    const QString file = pictureFile("source.jpg", {40, 32}, 6);
    const auto withFile = CJuvImageWrapper::fromBuffer(pixels, {3, 2}, 16, xmp, {}, file);
    QCOMPARE(withFile->metadataFilePath(), file);
    QCOMPARE(ImageOrientation::fromImageWrapper(withFile), ImageOrientation(6));

    const auto bare = CJuvImageWrapper::fromBuffer(pixels, {3, 2}, 16, {}, {}, {});
    QVERIFY(!bare->attachedMetadata());
    QCOMPARE(bare->effectiveMetadata(), bare->metadata());
}

void TestJuvImageWrapper::buffersOfUnusableSize()
{
    const auto pixels = std::make_shared<int>(0);
    QVERIFY(!CJuvImageWrapper::fromBuffer(pixels, {0, 10}, 8, {}, {}, {}));
    QVERIFY(!CJuvImageWrapper::fromBuffer(nullptr, {1, 1}, 8, {}, {}, {}));
    QCOMPARE(pixels.use_count(), 1L);
}

void TestJuvImageWrapper::metadataOfAnotherFile()
{
    const QString own = pictureFile("own.jpg");
    const QString other = pictureFile("other.jpg", {40, 32}, 8);
    const auto picture = CJuvImageWrapper::createFromFile(own, {}, Kind::Full, FileFormat::kJpeg);
    QVERIFY(picture);
    const QSignalSpy begin(picture.get(), &CJuvImageWrapper::beginChangeMetadata);
    const QSignalSpy end(picture.get(), &CJuvImageWrapper::endChangeMetadata);

    QVERIFY(!picture->detachMetadata());
    QVERIFY(!picture->attachMetadataFromFile(m_folder.path() + "/./own.jpg"));
    QVERIFY(!picture->attachMetadataFromFile(m_folder.filePath("missing.jpg")));
    QCOMPARE(begin.size(), 0);

    QVERIFY(picture->attachMetadataFromFile(other));
    QCOMPARE(picture->metadataFilePath(), other);
    QCOMPARE(ImageOrientation::fromImageWrapper(picture), ImageOrientation(8));
    QVERIFY(!picture->attachMetadataFromFile(other));
    QVERIFY(picture->attachMetadataFromFile({}));
    QCOMPARE(picture->metadataFilePath(), own);
    QCOMPARE(begin.size(), 2);
    QCOMPARE(end.size(), 2);
}

void TestJuvImageWrapper::metadataOnASilentShare()
{
    ONLY_WITH_SHARE(TestJuvImageWrapper)
    const QString file = qEnvironmentVariable(kShare) + "/a.jpg";
    TestImages::saveJpeg(TestImages::letterF(), file);
    QVERIFY(CJuvImageWrapper::loadMetadata(file));
    const SilentShare share;
    QVERIFY(!CJuvImageWrapper::loadMetadata(file));
}

TEST_CLASS(TestJuvImageWrapper)
#include "tst_juvimagewrapper.moc"

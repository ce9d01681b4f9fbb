#include "bridge/camerasupport.h"
#include "support/testsuite.h"
#include "testimages.h"

#include <QTemporaryDir>
#include <QTest>

class TestCameraSupport : public QObject
{
    Q_OBJECT

private slots:
    void unsupportedPicturesAreReported();
};

void TestCameraSupport::unsupportedPicturesAreReported()
{
    QStringList reported;
    CeUtils::setUnsupportedImageObserver(
        [&](const QFileInfo &file, Juv::ImageFormatStatus status, const auto &) {
            reported << QString("%1 %2").arg(file.fileName()).arg(status != 0);
        });
    const QTemporaryDir folder;
    const QString good = folder.filePath("good.jpg");
    const QString text = folder.filePath("text");
    QVERIFY(QFile(text).open(QIODevice::WriteOnly));
    TestImages::saveJpeg(TestImages::letterF(), good);
    QCOMPARE(CeUtils::imageSupportStatus(good), 0);
    QVERIFY(CeUtils::imageSupportStatus(text) != 0);
    CeUtils::setUnsupportedImageObserver({});
    QVERIFY(CeUtils::imageSupportStatus(text) != 0);
    QCOMPARE(reported, QStringList("text 1"));
}

TEST_CLASS(TestCameraSupport)
#include "tst_camerasupport.moc"

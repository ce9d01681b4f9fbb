#include "exchange/pshelper.h"
#include "hostrequest.h"
#include "support/testsuite.h"

#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

#include <csignal>

#include <sys/resource.h>

using namespace HostRequest;
using JUV_NAMESPACE::PhotoshopDataStructure;

namespace {

void write(const QString &path, const QByteArray &bytes)
{
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(bytes);
}

} // namespace

class TestPhotoshopDataStructure : public QObject
{
    Q_OBJECT

private slots:
    void pixelsComeBack_data();
    void pixelsComeBack();
    void damagedRequests_data();
    void damagedRequests();
    void nothingIsSavedOnAFullDisk();
    void hostMayHaveGone();

private:
    QString path() const { return m_folder.filePath("request"); }

    QTemporaryDir m_folder;
};

void TestPhotoshopDataStructure::pixelsComeBack_data()
{
    QTest::addColumn<int>("depth");
    QTest::newRow("8 bits") << 8;
    QTest::newRow("16 bits") << 16;
}

void TestPhotoshopDataStructure::pixelsComeBack()
{
    QFETCH(int, depth);
    QByteArray samples(5 * 3 * 3 * depth / 8, 0);
    for (qsizetype i = 0; i < samples.size(); ++i)
        samples[i] = char(i * 7);
    write(path(), request(5, 3, depth));
    write(path() + "-image", samples);

    PhotoshopDataStructure record(path());
    const CJuvImageWrapperPtr picture = PSHelper::load(record);
    QVERIFY(picture);
    QCOMPARE(picture->actualSize(), QSize(5, 3));
    QCOMPARE(record.stringValue("HostAppName"), "A host");
    QVERIFY(QFile::remove(path() + "-image"));
    QVERIFY(PSHelper::save(picture->image()->Pixels().get(), record));

    PhotoshopDataStructure answer(path());
    QVERIFY(answer.read());
    QCOMPARE(answer.intValue("exitCode", -7), 0);
    QFile image(path() + "-image");
    QVERIFY(image.open(QIODevice::ReadOnly));
    QCOMPARE(image.readAll(), samples);
}

void TestPhotoshopDataStructure::damagedRequests_data()
{
    QTest::addColumn<QByteArray>("request");
    const QByteArray good = request(5, 3, 8);
    QTest::newRow("missing") << QByteArray();
    QTest::newRow("cut off") << good.left(good.size() - 3);
    QTest::newRow("endless text") << number<qint32>(4) + number<quint64>(1) + number<qint32>(7) +
                                         number<qint32>(4) + number(~quint64(0)) + "x";
    QTest::newRow("other size") << request(5, 4, 8);
    QTest::newRow("huge") << request(2'000'000'000, 2'000'000'000, 16);
    QTest::newRow("negative") << request(-5, -3, 8);
}

void TestPhotoshopDataStructure::damagedRequests()
{
    QFETCH(QByteArray, request);
    write(path(), request);
    write(path() + "-image", QByteArray(45, 1));
    PhotoshopDataStructure record(path());
    QVERIFY(!PSHelper::load(record));
    if (record.read()) // the host gets the failure, unless the file may not be a request at all
        QCOMPARE(record.intValue("exitCode", -7), -1);
}

void TestPhotoshopDataStructure::nothingIsSavedOnAFullDisk()
{
    write(path(), request(5, 3, 8));
    write(path() + "-image", QByteArray(45, 1));
    PhotoshopDataStructure record(path());
    const CJuvImageWrapperPtr picture = PSHelper::load(record);
    QVERIFY(QFile::remove(path() + "-image"));
    QVERIFY(QDir(m_folder.path()).mkdir("request-image")); // nothing can be written there
    QVERIFY(!PSHelper::save(picture->image()->Pixels().get(), record));
    QVERIFY(record.read());
    QCOMPARE(record.intValue("exitCode", -7), -1);
    QVERIFY(QDir(m_folder.path()).rmdir("request-image"));

    // There is room for the pixels, but not for the answer.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{45, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const bool isSaved = PSHelper::save(picture->image()->Pixels().get(), record);
    setrlimit(RLIMIT_FSIZE, &usual);
    QVERIFY(!isSaved);
    QVERIFY(record.read());
}

void TestPhotoshopDataStructure::hostMayHaveGone()
{
    const auto isRunning = [this](qint64 id) {
        write(path(), request(5, 3, 8, quint64(id)));
        PhotoshopDataStructure record(path());
        return record.read() && record.isServerProcessRunning();
    };
    QVERIFY(!isRunning(0));
    QProcess host;
    host.start("sleep", {"100"});
    QVERIFY(host.waitForStarted());
    const qint64 id = host.processId();
    QVERIFY(isRunning(id));
    host.kill();
    QVERIFY(host.waitForFinished());
    QVERIFY(!isRunning(id));
}

TEST_CLASS(TestPhotoshopDataStructure)
#include "tst_photoshopdatastructure.moc"

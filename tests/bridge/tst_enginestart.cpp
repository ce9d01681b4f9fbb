#include "bridge/enginestart.h"
#include "support/testsuite.h"
#include "utils/storagelocation.h"

#include <QTemporaryDir>
#include <QTest>

class TestEngineStart : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void init();
    void startsOnceUntilReleased();
    void missingBlurShapes();
    void featureToggles_data();
    void featureToggles();

private:
    QString file(const QByteArray &content);

    std::unique_ptr<QTemporaryDir> m_folder;
};

void TestEngineStart::initTestCase()
{
    using JUV_NAMESPACE::CStorageLocation;
    CStorageLocation::initializeFromPreferencesFile();
}

void TestEngineStart::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
}

QString TestEngineStart::file(const QByteArray &content)
{
    QFile file(m_folder->filePath("file"));
    if (file.open(QIODevice::WriteOnly))
        file.write(content);
    return file.fileName();
}

void TestEngineStart::startsOnceUntilReleased()
{
    const EngineStartFlags whole =
        EngineStartFlag::Initialized | EngineStartFlag::BlurShapesReadable;
    const QString shapes = file("shapes = {}");
    QCOMPARE(CeUtils::initializeJuvEngineDefault(shapes), whole);
    QCOMPARE(CeUtils::initializeJuvEngineDefault("/missing"), whole);
    CeUtils::releaseJuvEngine();
    CeUtils::releaseJuvEngine();
    QCOMPARE(CeUtils::initializeJuvEngineDefault(shapes), whole);
    CeUtils::releaseJuvEngine();
}

void TestEngineStart::missingBlurShapes()
{
    QCOMPARE(CeUtils::initializeJuvEngineDefault(m_folder->filePath("missing")),
             EngineStartFlag::Initialized);
    CeUtils::releaseJuvEngine();
}

void TestEngineStart::featureToggles_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<int>("count");
    QTest::newRow("good") << QByteArray("settings = {RequireGPU = false, Other = 5}") << 2;
    QTest::newRow("another table") << QByteArray("other = {a = 1}") << 0;
    QTest::newRow("garbage") << QByteArray("\xff\x00 = {{{", 8) << 0;
    QTest::newRow("empty") << QByteArray() << 0;
}

void TestEngineStart::featureToggles()
{
    QFETCH(QByteArray, content);
    const Juv::Dictionary toggles = CeUtils::readFeatureToggleFromFile(file(content));
    QTEST(int(toggles.Count()), "count");
    QCOMPARE(CeUtils::readFeatureToggleFromFile(m_folder->path()).Count(), size_t(0));
}

TEST_CLASS(TestEngineStart)
#include "tst_enginestart.moc"

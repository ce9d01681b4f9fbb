#include "saverlink/commands.h"
#include "saverlink/frames.h"
#include "saverlink/handover.h"
#include "support/testsuite.h"
#include "utils/productname.h"

#include <QTemporaryFile>
#include <QTest>

#include <sys/socket.h>

using namespace ApplicationCommand;
using IPC::CProtocolData;

/// What travels between the programs.
class TestProtocol : public QObject
{
    Q_OBJECT

private slots:
    void pictureRoundTrip();
    void handedOverWithItsPicture();
    void reportsRoundTrip();
    void damagedDictionary();
    void strangeRecords_data();
    void strangeRecords();
    void frames();
    void brokenFrames_data();
    void brokenFrames();
};

namespace {

template <typename Command>
std::optional<Command> sent(const Command &command)
{
    const auto data = CProtocolData::fromByteArray(toProtocolData(command).toByteArray());
    const auto received = data ? fromProtocolData(*data) : std::nullopt;
    const Command *const result = received ? std::get_if<Command>(&*received) : nullptr;
    return result ? std::optional(*result) : std::nullopt;
}

QByteArray quitHeader(const QString &version)
{
    return R"({"_JsonCommandPriority":0,"_JsonCommandVersion":")" + version.toLatin1() +
           R"(","_JsonDataId":"CQuitCommand"})";
}

} // namespace

void TestProtocol::pictureRoundTrip()
{
    const Juv::FileStamp file{5'000'000'000, 1'700'000'000'123'456'789, 1'600'000'000'123'456'789,
                              -8'123'456'789'012'345'678};
    const CFileProcessCommand command{
        .inputFileName = "/a \"b\"/ä.jpg",
        .outputFileName = "/c.tif",
        .inputStamp = file,
        .dictionary = Juv::Dictionary{{"CropRect", Juv::ValueArray{0.1, 1.0 / 3}},
                                      {"DistortionType", "Auto"}},
        .jpegQuality = 91,
        .tiff8Bit = true,
        .tiffCompression = false,
        .cafFileName = {},
        .originalExifFileName = "/raw.cr2"};
    const auto result = sent(command);
    QVERIFY(result);
    QCOMPARE(result->inputFileName, command.inputFileName);
    QCOMPARE(result->outputFileName, command.outputFileName);
    QVERIFY(result->inputStamp == file);
    QVERIFY(result->dictionary == command.dictionary);
    QCOMPARE(result->jpegQuality, 91);
    QVERIFY(result->tiff8Bit && !result->tiffCompression);
    QCOMPARE(result->cafFileName, QString());
    QCOMPARE(result->originalExifFileName, command.originalExifFileName);
    QVERIFY(sent(CFileProcessCommand())->dictionary == Juv::Dictionary());
    QVERIFY(!result->replaced);
    QVERIFY(sent(CFileProcessCommand{.replaced = file})->replaced == file);
}

void TestProtocol::handedOverWithItsPicture()
{
    int ends[2];
    QCOMPARE(socketpair(AF_UNIX, SOCK_SEQPACKET, 0, ends), 0);
    const Juv::Descriptor to(ends[0]);
    std::optional<Juv::Descriptor> from(ends[1]);
    {
        QTemporaryFile picture;
        QVERIFY(picture.open() && picture.write("a picture") > 0 && picture.flush());
        QVERIFY(handOver(CFileProcessCommand{.inputFileName = QString(1 << 20, 'x'),
                                             .openedInput = std::make_shared<Juv::Descriptor>(
                                                 picture.fileName().toStdString())},
                         to));
    }
    QVERIFY(handOver(CQuitCommand(), to));
    const auto received = takeOver(*from);
    const auto *const command = received ? std::get_if<CFileProcessCommand>(&*received) : nullptr;
    QVERIFY(command && command->openedInput);
    QCOMPARE(command->inputFileName.size(), 1 << 20);
    QFile picture(QString::fromStdString(Juv::PathOf(*command->openedInput)));
    QVERIFY(picture.open(QIODevice::ReadOnly));
    QCOMPARE(picture.readAll(), "a picture");
    QVERIFY(std::holds_alternative<CQuitCommand>(takeOver(*from).value()));
    QVERIFY(!takeOver(*from));
    from.reset();
    QVERIFY(!handOver(CQuitCommand(), to));
}

void TestProtocol::reportsRoundTrip()
{
    const auto finished = sent(CFileProcessingFinishedCommand{"a", "b", WriteProtected});
    QVERIFY(finished && finished->errorCode == WriteProtected && finished->outputFileName == "b");
    const auto progress = sent(CProcessingProgressCommand{62.5, 2, 7});
    QVERIFY(progress && progress->progressCount == 62.5);
    QCOMPARE(progress->processedCount, 2);
    QCOMPARE(progress->totalCount, 7);
    QCOMPARE(toProtocolData(CQuitCommand()).toByteArray(),
             "[" + quitHeader(productVersion()) + ",{}]");
}

// A picture must never be saved without its corrections.
void TestProtocol::damagedDictionary()
{
    CProtocolData data = toProtocolData(CFileProcessCommand());
    data.addKey("Dictionary", "Dictionary = {cut");
    const auto command = fromProtocolData(data);
    QVERIFY(command && !std::get<CFileProcessCommand>(*command).dictionary);
    QVERIFY(!sent(CFileProcessCommand{.dictionary = std::nullopt})->dictionary);
}

void TestProtocol::strangeRecords_data()
{
    QTest::addColumn<QByteArray>("text");
    const QByteArray header = quitHeader(productVersion());
    QTest::newRow("nothing") << QByteArray();
    QTest::newRow("no JSON") << QByteArray("quit");
    QTest::newRow("an object") << header;
    QTest::newRow("three parts") << "[" + header + ",{},{}]";
    QTest::newRow("no priority") << "[" +
                                        QByteArray(header).replace("\"_JsonCommandPriority\":0,",
                                                                   "") +
                                        ",{}]";
    QTest::newRow("another version") << "[" + quitHeader("1.0") + ",{}]";
}

void TestProtocol::strangeRecords()
{
    QFETCH(QByteArray, text);
    QVERIFY(!CProtocolData::fromByteArray(text));
}

void TestProtocol::frames()
{
    const QByteArray first = IPC::toFrame({"ImageSaverDaemon", "0123456789"});
    QCOMPARE(first.left(8), QByteArray::fromHex("3200000000000020"));
    QCOMPARE(first.size(), 54);

    // Bytes may arrive one by one, and empty frames are skipped.
    const QByteArray stream = first + QByteArray(4, '\0') + IPC::toFrame({"b", "second"});
    IPC::FrameReader reader;
    QByteArrayList payloads;
    for (const char byte : stream) {
        reader.append(QByteArray(1, byte));
        while (const auto message = reader.takeMessage())
            payloads << message->payload;
    }
    QCOMPARE(payloads, QByteArrayList({"0123456789", "second"}));
    reader.append(first.chopped(1));
    QVERIFY(!reader.takeMessage());
}

void TestProtocol::brokenFrames_data()
{
    QTest::addColumn<QByteArray>("length");
    QTest::addColumn<bool>("isBroken");
    QTest::newRow("10 MB") << QByteArray::fromHex("0000a000") << false;
    QTest::newRow("more than 64 MB") << QByteArray::fromHex("01000004") << true;
    QTest::newRow("negative") << QByteArray::fromHex("ffffffff") << true;
}

void TestProtocol::brokenFrames()
{
    QFETCH(QByteArray, length);
    IPC::FrameReader reader;
    reader.append(length + "text");
    QVERIFY(!reader.takeMessage());
    QTEST(reader.isBroken(), "isBroken");
}

TEST_CLASS(TestProtocol)
#include "tst_protocol.moc"

#include "calibration/lensname.h"
#include "support/testsuite.h"

#include <QTest>

class TestLensName : public QObject
{
    Q_OBJECT

private slots:
    void reads_data();
    void reads();
    void compares_data();
    void compares();
};

void TestLensName::reads_data()
{
    QTest::addColumn<QString>("focalLength");
    QTest::addColumn<QString>("aperture");
    QTest::addColumn<QString>("words");
    const auto row = [](const char *name, const char *focalLength, const char *aperture,
                        const char *words) {
        QTest::newRow(name) << focalLength << aperture << words;
    };
    row("EF24-105mm f/4L IS II USM", "24-105", "4-4", "ef ii is l usm");
    row("18.0-55.0 mm f/3.5-5.6", "18-55", "3.5-5.6", "");
    row("18-35mm F1.8 DC HSM | Art 013", "18-35", "1.8-1.8", "013 art dc hsm");
    row("XF18-55mmF2.8-4 R LM OIS", "18-55", "2.8-4", "lm r xf");
    row("LUMIX G VARIO 12-32/F3.5-5.6", "12-32", "3.5-5.6", "g lumix vario");
    row("Tokina AT-X 14-20 F2 PRO DX", "14-20", "2-2", "at dx pro tokina x");
    row("smc PENTAX-FA 645 45mm-85mm F4.5", "45-85", "4.5-4.5", "645 fa pentax smc");
    row("Zeiss Distagon T* 2,8/21 ZE", "21-21", "2.8-2.8", "distagon t ze zeiss");
    row("SUMMILUX 1:1.7/28 ASPH.", "28-28", "1.7-1.7", "summilux");
    row("35mm", "35-35", "0-0", "");
    row("M-42 or No Lens", "0-0", "0-0", "42 lens m no or");
}

void TestLensName::reads()
{
    QFETCH(QString, focalLength);
    QFETCH(QString, aperture);
    QFETCH(QString, words);
    const auto asText = [](const LensName::Range &range) {
        return QString("%1-%2").arg(range.first).arg(range.last);
    };
    const LensName name = LensName::of(QTest::currentDataTag());
    QCOMPARE(asText(name.focalLength), focalLength);
    QCOMPARE(asText(name.aperture), aperture);
    QStringList found(name.words.begin(), name.words.end());
    found.sort();
    QCOMPARE(found.join(' '), words);
}

void TestLensName::compares_data()
{
    QTest::addColumn<QString>("written");
    QTest::addColumn<QString>("numbered");
    QTest::addColumn<bool>("isUnique");
    QTest::addColumn<QString>("measured"); // with its maker in front
    QTest::addColumn<QString>("expected");
    const auto row = [](const char *name, const char *written, const char *numbered, bool isUnique,
                        const char *measured, const char *expected) {
        QTest::newRow(name) << written << numbered << isUnique << measured << expected;
    };
    row("other spelling", "EF24-105mm f/4L IS USM", "", false, "Canon EF 24-105mm f/4L IS USM",
        "same");
    row("other order", "AF-S DX VR Zoom-Nikkor 18-55mm f/3.5-5.6G", "", false,
        "Nikon AF-S Zoom-Nikkor 18-55mm f/3.5-5.6G DX VR", "same");
    row("ornaments left out", "LUMIX G VARIO 12-32/F3.5-5.6", "", false,
        "Panasonic Lumix G Vario 12-32mm f/3.5-5.6 Asph. Mega OIS", "same");
    row("other focal length", "EF300mm f/4L IS USM", "", false, "Canon EF 70-300mm f/4-5.6L IS USM",
        "other");
    row("other aperture", "EF50mm f/1.4 USM", "", false, "Canon EF 50mm f/1.2L USM", "other");
    row("other generation", "EF16-35mm f/2.8L III USM", "", false, "Canon EF 16-35mm f/2.8L II USM",
        "doubtful");
    row("other maker", "50mm F1.4 DG HSM | Art 014", "", false, "Canon EF 50mm f/1.4 USM", "other");
    row("edition", "18-35mm F1.8 DC HSM | Art 013", "", false, "Sigma 18-35mm f/1.8 DC HSM [A]",
        "doubtful");

    row("only numbers", "50.0 mm f/1.8", "", false, "Irix 50mm f/1.8", "doubtful");
    row("only focal length", "35mm", "", false, "Sigma 35mm f/1.4 DG HSM", "doubtful");
    row("the number tells", "18.0-35.0 mm f/1.8", "Sigma 18-35mm f/1.8 DC HSM | A", true,
        "Sigma 18-35mm f/1.8 DC HSM [A]", "same");
    row("the number tells more", "OLYMPUS M.12-40mm F2.8",
        "Olympus M.Zuiko Digital ED 12-40mm F2.8 Pro", true,
        "Olympus M.Zuiko Digital ED 12-40mm f/2.8 Pro", "same");
    row("a guess", "35mm", "Sigma 35mm f/1.4 DG HSM", false, "Sigma 35mm f/1.4 DG HSM", "doubtful");
    row("a wrong guess", "35mm", "Sigma 18-35mm f/1.8 DC HSM | A", false,
        "Sigma 18-35mm f/1.8 DC HSM [A]", "other");
    row("a borrowed number", "24-105mm F4 DG HSM", "Minolta AF 24-105mm F4 New", true,
        "Minolta AF 24-105mm F4 New", "other");
    row("one of several", "", "Sony DT 18-55mm F3.5-5.6 SAM | Sigma 18-50mm F2.8 EX DC | A", true,
        "Sigma 18-50mm f/2.8 EX DC", "doubtful");
    row("none of several", "", "Sony DT 18-55mm F3.5-5.6 SAM | Sigma 18-50mm F2.8 EX DC | A", true,
        "Sigma 18-50mm f/3.5-5.6 DC", "other");
    row("nothing is known", "", "", false, "Sigma 35mm f/1.4 DG HSM", "other");
    row("no name", "Manual lens", "", false, "Samyang 35mm f/1.4 lens", "other");
}

void TestLensName::compares()
{
    QFETCH(QString, written);
    QFETCH(QString, numbered);
    QFETCH(bool, isUnique);
    QFETCH(QString, measured);
    const LensName maker = LensName::of(measured.section(' ', 0, 0));
    const std::optional<int> difference =
        UsedLens(written, numbered, isUnique).difference(LensName::of(measured), maker);
    QTEST(QString(!difference ? "other" : *difference == 0 ? "same" : "doubtful"), "expected");
}

TEST_CLASS(TestLensName)
#include "tst_lensname.moc"

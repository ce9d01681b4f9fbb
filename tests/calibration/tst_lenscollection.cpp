#include "calibration/lenscollection.h"
#include "engine/lenscurve.h"
#include "support/testsuite.h"

#include <lensfun/lensfun.h>

#include <QTest>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>

class TestLensCollection : public QObject
{
    Q_OBJECT

private slots:
    void agreesWithLensfun_data();
    void agreesWithLensfun();
    void shapeOfThePictureChangesNothing_data();
    void shapeOfThePictureChangesNothing();
    void findsEveryLensByItsName();
    void oneMeasurementForSeveralEditions();

private:
    const LensCollection m_collection;
};

void TestLensCollection::agreesWithLensfun_data()
{
    QTest::addColumn<QString>("maker");
    QTest::addColumn<QString>("camera");
    QTest::addColumn<QString>("lens");
    QTest::addColumn<double>("focalLength");
    QTest::addColumn<double>("focalLength35mm");
    QTest::newRow("zoom") << "Canon"
                          << "Canon EOS 5D Mark III"
                          << "EF24-105mm f/4L IS USM" << 24.0 << 0.0;
    QTest::newRow("between measurements") << "Canon"
                                          << "Canon EOS 5D Mark III"
                                          << "EF24-105mm f/4L IS USM" << 31.0 << 0.0;
    QTest::newRow("smaller sensor") << "Canon"
                                    << "Canon EOS 60D"
                                    << "EF24-105mm f/4L IS USM" << 24.0 << 0.0;
    QTest::newRow("part of the sensor") << "NIKON CORPORATION"
                                        << "NIKON D800"
                                        << "AF-S Nikkor 24-120mm f/4G ED VR" << 24.0 << 36.0;
    QTest::newRow("lens for a part of it")
        << "NIKON CORPORATION"
        << "NIKON D800"
        << "AF-S DX Nikkor 18-105mm f/3.5-5.6G ED VR" << 18.0 << 27.0;
    QTest::newRow("compact") << "Canon"
                             << "Canon PowerShot G12" << QString() << 6.1 << 0.0;
}

// For every place of a corrected picture, where the file has it.
void TestLensCollection::agreesWithLensfun()
{
    QFETCH(QString, maker);
    QFETCH(QString, camera);
    QFETCH(QString, lens);
    QFETCH(double, focalLength);
    QFETCH(double, focalLength35mm);
    const QList<MeasuredLens> found = m_collection.find({.maker = maker,
                                                         .camera = camera,
                                                         .lens = lens,
                                                         .focalLength = focalLength,
                                                         .focalLength35mm = focalLength35mm});
    QCOMPARE(found.size(), 1);
    const Juv::LensCurve ours(Juv::LensCurve::Kind::Polynomial, found.first().radial);

    static lfDatabase s_database;
    if (!*s_database.GetLenses())
        s_database.Load();
    const lfCamera **cameras =
        s_database.FindCamerasExt(maker.toUtf8().constData(), camera.toUtf8().constData());
    lfCamera used = **cameras;
    if (focalLength35mm > 0)
        used.CropFactor = float(focalLength35mm / focalLength);
    const lfLens **lenses =
        s_database.FindLenses(&used, nullptr, lens.isEmpty() ? nullptr : lens.toUtf8().constData());
    constexpr int kWidth = 5761; // with a pixel in the middle
    constexpr int kHeight = 3841;
    lfModifier theirs(*lenses, used.CropFactor, kWidth, kHeight);
    theirs.Initialize(*lenses, LF_PF_U8, float(focalLength), 8, 10, 1, LF_RECTILINEAR,
                      LF_MODIFY_DISTORTION, false);
    const double unit = std::hypot(kWidth, kHeight) / 2;
    const auto seen = [&](double share) { // of the way to the corner
        float place[2];
        theirs.ApplyGeometryDistortion(float(kWidth / 2 * (1 + share)),
                                       float(kHeight / 2 * (1 + share)), 1, 1, place);
        return std::hypot(place[0] - kWidth / 2, place[1] - kHeight / 2);
    };
    const double magnification = seen(0.005) / (0.005 * unit);
    double largest = 0;
    for (double share = 0.1; share < 1; share += 0.1) {
        const double difference = unit * ours.back(magnification * share) - seen(share);
        QVERIFY2(std::abs(difference) < 0.5, qPrintable(QString::number(difference)));
        largest = std::max(largest, std::abs(seen(share) - magnification * share * unit));
    }
    QVERIFY(largest > 5); // else there was nothing to compare
    lf_free(lenses);
    lf_free(cameras);
}

void TestLensCollection::shapeOfThePictureChangesNothing_data()
{
    QTest::addColumn<Capture>("capture");
    QTest::addColumn<QSize>("sensor");
    QTest::addColumn<QSize>("picture");
    const Capture film{"Canon", "Canon EOS 5D Mark III", "EF24-105mm f/4L IS USM", 24};
    const Capture fourThirds{"Olympus", "E-M1", "Olympus M.Zuiko Digital ED 12-40mm f/2.8 Pro", 12};
    const Capture compact{"Canon", "Canon PowerShot G12", {}, 6.1};
    QTest::newRow("1:1 of 3:2") << film << QSize(6000, 4000) << QSize(4000, 4000);
    QTest::newRow("4:3 of 3:2") << film << QSize(6000, 4000) << QSize(5333, 4000);
    QTest::newRow("16:9 of 3:2") << film << QSize(6000, 4000) << QSize(6000, 3375);
    QTest::newRow("upright") << film << QSize(6000, 4000) << QSize(3375, 6000);
    QTest::newRow("3:2 of 4:3") << fourThirds << QSize(4608, 3456) << QSize(4608, 3072);
    QTest::newRow("16:9 of a compact") << compact << QSize(3648, 2736) << QSize(3648, 2052);
}

// The camera only cuts off what the picture hasn't. What is left lies where it lay.
void TestLensCollection::shapeOfThePictureChangesNothing()
{
    QFETCH(Capture, capture);
    QFETCH(QSize, sensor);
    QFETCH(QSize, picture);
    const auto moved = [&](QSize size, double distance) { // in pixels
        Capture shaped = capture;
        shaped.aspectRatio =
            double(std::max(size.width(), size.height())) / std::min(size.width(), size.height());
        const double unit = std::hypot(size.width(), size.height()) / 2;
        const QList<MeasuredLens> found = m_collection.find(shaped);
        const Juv::LensCurve curve(Juv::LensCurve::Kind::Polynomial, found.value(0).radial);
        return unit * curve.back(distance / unit) - distance;
    };
    QVERIFY(std::abs(moved(sensor, 2000)) > 10);
    for (const double distance : {500, 1000, 2000})
        QVERIFY(std::abs(moved(picture, distance) - moved(sensor, distance)) < 0.1);
}

// On cameras with every size of sensor, which counts for the score of a lens, too.
void TestLensCollection::findsEveryLensByItsName()
{
    lfDatabase database;
    database.Load();
    const auto size = [](float cropFactor) { return std::lround(10 * cropFactor); };
    std::map<std::pair<std::string, long>, const lfCamera *> cameras;
    for (const lfCamera *const *camera = database.GetCameras(); *camera; ++camera)
        cameras[{(*camera)->Mount, size((*camera)->CropFactor)}] = *camera;

    const auto lettersOf = [](const QString &text) {
        QString letters = text.toLower().remove(' ');
        std::ranges::sort(letters);
        return letters;
    };

    int pairs = 0;
    for (const lfLens *const *entry = database.GetLenses(); *entry; ++entry) {
        const lfLens &lens = **entry;
        const std::string mount = lens.Mounts ? *lens.Mounts : "";
        lfLensCalibDistortion measured;
        if (lens.Type != LF_RECTILINEAR || std::islower(mount[0]) ||
            !lens.InterpolateDistortion(lens.MinFocal, measured))
            continue;
        const QString name =
            QString(lf_mlstr_get(lens.Model)).replace("Canon EF ", "EF"); // as cameras write it
        if (name == "Tokina 17mm f/3.5 AT-X 17 AF Pro") // also there under another name
            continue;
        for (auto i = cameras.lower_bound({mount, size(lens.CropFactor)});
             i != cameras.end() && i->first.first == mount; ++i, ++pairs) {
            const lfCamera &camera = *i->second;
            const QList<MeasuredLens> found = m_collection.find(
                {lf_mlstr_get(camera.Maker), lf_mlstr_get(camera.Model), name, lens.MinFocal});
            QVERIFY2(found.size() == 1 && found[0].isCertain, qPrintable(name));
            // Some are in the collection twice, with and without their maker, or in other order.
            const QString letters = lettersOf(name);
            const QString foundLetters = lettersOf(found[0].name);
            QVERIFY2(std::ranges::includes(foundLetters, letters) ||
                         std::ranges::includes(letters, foundLetters),
                     qPrintable(name + " isn't " + found[0].name));
        }
    }
    QVERIFY(pairs > 1000);
}

void TestLensCollection::oneMeasurementForSeveralEditions()
{
    const auto first = [this](const char *lens) {
        return m_collection.find({"PENTAX", "PENTAX K-5", lens, 18}).value(0).name;
    };
    for (const char *lens :
         {"smc PENTAX-DA 18-55mm F3.5-5.6 AL II", "smc PENTAX-DA 18-55mm F3.5-5.6 AL WR",
          "smc PENTAX-DA L 18-55mm F3.5-5.6 AL WR", "smc PENTAX-DA L 18-55mm F3.5-5.6"})
        QVERIFY2(first(lens).endsWith("AL II/L/WR"), lens);
    QVERIFY(first("smc PENTAX-DA 18-55mm F3.5-5.6 AL").endsWith("AL"));
}

TEST_CLASS(TestLensCollection)
#include "tst_lenscollection.moc"

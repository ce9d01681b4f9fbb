#include "calibration/afmodulesmanager.h"
#include "calibration/modulefiles.h"
#include "controls/bubblesliders.h"
#include "controls/internalslider.h"
#include "kit/modaldialog.h"
#include "support/testsuite.h"
#include "tools/common/openpanel.h"
#include "tools/distortion/distortioncorrection.h"
#include "utils/storagelocation.h"

#include <QLineF>
#include <QListWidget>

#include <cmath>

using JUV_NAMESPACE::CStorageLocation;
using OpenDistortion = OpenPanel<CDistortionCorrection>;

class TestDistortionCorrection : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void kindsStraightenTheirFault_data();
    void kindsStraightenTheirFault();
    void measuredLensStraightens();
    void chosenLensIsUsed();
    void saysWhenNothingFits_data();
    void saysWhenNothingFits();
    void automaticStaysOffWhileNothingFits();
    void anotherOriginalCanBeChosen();
    void deletedModuleComesBack();

private:
    std::unique_ptr<QTemporaryDir> m_folder;
};

namespace {

/// How far from the middle the lens shows what belongs at this distance; half diagonals are 1.
using Lens = double (*)(double);

double barrel(double u)
{
    return (std::sqrt(1 + 4 * 0.16 * u * u) - 1) / (2 * 0.16 * u);
}

double pincushion(double u)
{
    return (1 - std::sqrt(1 - 4 * 0.16 * u * u)) / (2 * 0.16 * u);
}

double measured(double u)
{
    return u * (1 + 0.01 * u - 0.06 * u * u);
}

const ExifTags kCamera{{"Exif.Image.Make", "ACME"},
                       {"Exif.Image.Model", "A1"},
                       {"Exif.Photo.ExposureTime", "1/100"},
                       {"Exif.Photo.MakerNote", "1 2 3 4"}};

// The most that the lens's picture of a straight line bends once it is corrected, in pixels.
double bend(const IProcessEngine &engine, Lens lens)
{
    const QSizeF size = engine.originalImageSize();
    const double unit = std::hypot(size.width(), size.height()) / 2;
    double most = 0;
    for (const double height : {-0.4, 0.15, 0.45}) {
        QList<QPointF> line;
        for (double x = -0.7; x <= 0.7; x += 0.1) {
            const double factor = lens(std::hypot(x, height)) / std::hypot(x, height);
            line << QPointF(size.width() / 2 + x * factor * unit,
                            size.height() / 2 + height * factor * unit);
        }
        line = engine.convertPointsWithCE(line, ConversionDirection::InitialToAfter);
        const QLineF ends(line.first(), line.last());
        const QLineF normal = ends.normalVector().unitVector();
        for (const QPointF point : std::as_const(line))
            most = std::max(
                most, std::abs(QPointF::dotProduct(point - ends.p1(), normal.p2() - normal.p1())));
    }
    return most;
}

void setIntensity(const OpenDistortion &open, int percent)
{
    for (CESlider *slider : open.frame.findChildren<CESlider *>()) {
        if (slider->isVisible())
            slider->slider()->setValue(percent);
    }
}

} // namespace

void TestDistortionCorrection::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
    TestPictures::write(m_folder->filePath("Preferences.ini"), {});
    CStorageLocation::setPreferencesFilePath(m_folder->filePath("Preferences.ini"));
    CStorageLocation::setCafModulesPath(m_folder->filePath("Modules"));
}

void TestDistortionCorrection::cleanup()
{
    CAFModulesManager::instance().reset();
}

void TestDistortionCorrection::kindsStraightenTheirFault_data()
{
    QTest::addColumn<Lens>("lens");
    QTest::addColumn<QByteArray>("right");
    QTest::addColumn<QByteArray>("wrong");
    const QByteArray forBarrel = "toolButtonBarrel";
    const QByteArray forPincushion = "toolButtonPincushion";
    QTest::newRow("barrel") << Lens(barrel) << forBarrel << forPincushion;
    QTest::newRow("pincushion") << Lens(pincushion) << forPincushion << forBarrel;
}

void TestDistortionCorrection::kindsStraightenTheirFault()
{
    QFETCH(Lens, lens);
    QFETCH(QByteArray, right);
    QFETCH(QByteArray, wrong);
    OpenDistortion open;
    const double uncorrected = bend(open.engine, lens);
    QVERIFY(uncorrected > 5);
    open.click("manualDistortion");
    setIntensity(open, 80);
    open.click(right);
    QVERIFY(bend(open.engine, lens) < 1);
    open.click(wrong);
    QVERIFY(bend(open.engine, lens) > 1.5 * uncorrected);
    open.click("manualDistortion");
    QVERIFY(std::abs(bend(open.engine, lens) - uncorrected) < 0.01);
}

void TestDistortionCorrection::measuredLensStraightens()
{
    ModuleFiles::install("a1", "Juv calibration module 1\n[calibration]\nbody = A1\n"
                               "radial = -0.06\nodd radial = 0.01\n");
    OpenDistortion open(kCamera);
    open.click("autoDistortion");
    QVERIFY(open.isChecked("autoDistortion"));
    QVERIFY(bend(open.engine, measured) < 1);

    open.click("manualDistortion");
    QVERIFY(!open.isChecked("autoDistortion"));
    open.undo.undo();
    QVERIFY(open.isChecked("autoDistortion"));
    QVERIFY(bend(open.engine, measured) < 1);
    open.undo.undo();
    QVERIFY(!open.isChecked("autoDistortion"));
    QVERIFY(bend(open.engine, measured) > 5);
}

void TestDistortionCorrection::chosenLensIsUsed()
{
    const QByteArray start = "Juv calibration module 1\n[calibration]\nbody = A1\n";
    ModuleFiles::install("first", start + "radial = 0.06\n");
    ModuleFiles::install("second", start + "radial = -0.06\nodd radial = 0.01\n");
    OpenDistortion open(kCamera);
    onModalDialog([](QDialog &dialog) {
        auto *list = dialog.findChild<QListWidget *>();
        list->setCurrentItem(list->findItems("second", Qt::MatchContains).value(0));
        QTest::keyClick(&dialog, Qt::Key_Return);
        if (dialog.isVisible())
            dialog.reject();
    });
    open.click("autoDistortion");
    QCOMPARE(CAFModulesManager::instance().currentModuleId(), "second");
    QVERIFY(bend(open.engine, measured) < 1);
}

void TestDistortionCorrection::saysWhenNothingFits_data()
{
    QTest::addColumn<ExifTags>("tags");
    QTest::addColumn<QString>("message");
    QTest::newRow("unknown camera") << kCamera << "No Calibrum module is available";
    QTest::newRow("no camera") << ExifTags() << "needs information from the original image file";
}

void TestDistortionCorrection::saysWhenNothingFits()
{
    QFETCH(ExifTags, tags);
    QFETCH(QString, message);
    OpenDistortion open(tags);
    const auto *panel = open.control<CBaseCorrectionSettings>("DistortionSettings");
    QVERIFY(panel->isInfoWidgetIsVisible());
    QVERIFY(panel->infoWidgetMessage().contains(message));
    QVERIFY(!open.engine.isPictureChanged());
    open.click("manualDistortion");
    QVERIFY(!panel->isInfoWidgetIsVisible());

    // Of the next picture before its preview is there
    open.engine.resetBeforeOpen();
    open.host.resetForNewImage();
    QVERIFY(!panel->isInfoWidgetIsVisible());
    open.engine.openImage(Opened::load(open.opened.path), ApplicationMode::Standalone);
    QVERIFY(panel->isInfoWidgetIsVisible());
}

void TestDistortionCorrection::automaticStaysOffWhileNothingFits()
{
    OpenDistortion open(kCamera);
    const QAbstractButton *automatic = open.control("autoDistortion");
    auto *panel = open.control<CBaseCorrectionSettings>("DistortionSettings");
    QVERIFY(!automatic->isEnabled());
    panel->onInfoLinkWasClicked(); // "OK"
    QVERIFY(!panel->isInfoWidgetIsVisible());
    QVERIFY(!automatic->isEnabled());
    open.click("manualDistortion");
    QVERIFY(!automatic->isEnabled());

    ModuleFiles::install("a1", "Juv calibration module 1\n[calibration]\nradial = -0.06\n");
    open.reopen();
    QVERIFY(automatic->isEnabled());
}

void TestDistortionCorrection::anotherOriginalCanBeChosen()
{
    ExifTags tags = kCamera;
    tags.push_back({"Exif.Image.ProcessingSoftware", "Darkroom"});
    OpenDistortion open(tags);
    QVERIFY(CAFModulesManager::instance().setOriginalFile(open.opened.path)); // of no known lens
    open.control<CBaseCorrectionSettings>("DistortionSettings")->onInfoLinkWasClicked(); // "OK"
    QVERIFY(open.control("autoDistortion")->isEnabled());
}

void TestDistortionCorrection::deletedModuleComesBack()
{
    ModuleFiles::install("a1", "Juv calibration module 1\n[calibration]\nradial = -0.06\n");
    OpenDistortion open(kCamera);
    open.click("autoDistortion");
    open.click("additionalHeaderControl");
    QVERIFY(!open.isChecked("autoDistortion"));
    QVERIFY(ModuleFiles::installedIds().isEmpty());
    open.undo.undo();
    QVERIFY(open.isChecked("autoDistortion"));
    QCOMPARE(ModuleFiles::installedIds(), {"a1"});
    QVERIFY(bend(open.engine, measured) < 5);
}

TEST_CLASS(TestDistortionCorrection)
#include "tst_distortioncorrection.moc"

#include "controls/bubblesliders.h"
#include "controls/internalslider.h"
#include "kit/modaldialog.h"
#include "mainwindow/filesavedialog.h"
#include "mainwindow/preferencesdlg.h"
#include "support/testsuite.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QComboBox>
#include <QSignalSpy>

using JUV_NAMESPACE::CSettings;
using JUV_NAMESPACE::CStorageLocation;

class TestMainWindowDialogs : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { CStorageLocation::initializeFromPreferencesFile("none.ini"); }
    void init();
    void jpegQualityIsRemembered();
    void tiffKinds_data();
    void tiffKinds();
    void cancelledPreferencesChangeNothing();
    void savedPreferencesAreKept();
};

void TestMainWindowDialogs::init()
{
    for (const char *key :
         {"appJPEGCompression", "appTIFFParams", "appTIFFParamsFor8Bit", "gridOverlay.size"})
        CSettings().remove(key);
}

void TestMainWindowDialogs::jpegQualityIsRemembered()
{
    const auto ask = [](int expected, int chosen, const char *button) {
        onModalDialog([=](QDialog &dialog) {
            auto *slider = dialog.findChild<CIntegerBubbleCESlider *>("jpegSlider");
            QCOMPARE(slider->getLogicValue(), expected);
            slider->slider()->setValue(chosen);
            QTest::mouseClick(dialog.findChild<QWidget *>(button), Qt::LeftButton);
        });
    };
    int quality = -1;
    ask(80, 55, "okButton");
    QVERIFY(askJpegSaveOptions(nullptr, &quality));
    QCOMPARE(quality, 55);
    ask(55, 20, "cancelButton");
    QVERIFY(!askJpegSaveOptions(nullptr, &quality));
    QCOMPARE(quality, 55);
    ask(55, 55, "cancelButton");
    askJpegSaveOptions(nullptr, &quality);
}

void TestMainWindowDialogs::tiffKinds_data()
{
    QTest::addColumn<int>("stored");
    QTest::addColumn<bool>("deepAllowed");
    QTest::addColumn<int>("entries");
    QTest::addColumn<bool>("compressed");
    QTest::addColumn<bool>("narrowed");
    QTest::newRow("first use") << -1 << true << 3 << false << false;
    QTest::newRow("first use, 8 bits only") << -1 << false << 2 << true << true;
    QTest::newRow("converted") << 1 << true << 3 << false << true;
    QTest::newRow("normal") << 2 << true << 3 << false << false;
    QTest::newRow("normal, but 8 bits only") << 2 << false << 2 << false << true;
    QTest::newRow("nonsense") << 77 << true << 3 << false << false;
}

void TestMainWindowDialogs::tiffKinds()
{
    QFETCH(int, stored);
    QFETCH(bool, deepAllowed);
    QFETCH(int, entries);
    if (stored >= 0)
        CSettings().setValue("appTIFFParams", stored);
    onModalDialog([=](QDialog &dialog) {
        QCOMPARE(dialog.findChild<QComboBox *>("tiffComboBox")->count(), entries);
        dialog.accept();
    });
    bool compressed = false;
    bool narrowed = false;
    QVERIFY(askTiffSaveOptions(nullptr, deepAllowed, &compressed, &narrowed));
    QTEST(compressed, "compressed");
    QTEST(narrowed, "narrowed");

    // What was chosen for 8 bits isn't meant for 16.
    answerModalDialog("okButton");
    QVERIFY(askTiffSaveOptions(nullptr, true, &compressed, &narrowed));
    QCOMPARE(narrowed, deepAllowed && stored == 1);
}

void TestMainWindowDialogs::cancelledPreferencesChangeNothing()
{
    CPreferencesDlg dialog(nullptr, true, 40);
    const QSignalSpy backgrounds(&dialog, &CPreferencesDlg::backgroundChanged);
    dialog.findChild<CIntegerBubbleCESlider *>("colorSlider")->slider()->setValue(90);
    dialog.findChild<CIntegerBubbleCESlider *>("gridOverlaySizeSlider")->slider()->setValue(90);
    dialog.reject();
    QCOMPARE(backgrounds, (QList<QVariantList>{{90, false}, {40, false}}));
    QVERIFY(!CSettings().contains("gridOverlay.size"));
}

void TestMainWindowDialogs::savedPreferencesAreKept()
{
    CSettings().setValue("gridOverlay.size", 500);
    CPreferencesDlg dialog(nullptr, {}, 40);
    const QSignalSpy backgrounds(&dialog, &CPreferencesDlg::backgroundChanged);
    dialog.accept();
    QCOMPARE(backgrounds, (QList<QVariantList>{{40, true}}));
    QCOMPARE(CSettings().value("gridOverlay.size").toInt(), 200);
}

TEST_CLASS(TestMainWindowDialogs)
#include "tst_dialogs.moc"

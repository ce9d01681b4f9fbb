#include "onboarding/onboardingdialog.h"
#include "support/testsuite.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QComboBox>
#include <QTest>
#include <QTextBrowser>

using JUV_NAMESPACE::CSettings;
using JUV_NAMESPACE::CStorageLocation;

class TestOnboardingDialog : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { CStorageLocation::initializeFromPreferencesFile("none.ini"); }
    void comesWhenItIsDue_data();
    void comesWhenItIsDue();
    void showsTheBuiltInPage();
};

void TestOnboardingDialog::comesWhenItIsDue_data()
{
    QTest::addColumn<int>("frequency"); // as stored, -1 for nothing
    QTest::addColumn<int>("daysAgo");   // when it was last shown, -1 for never
    QTest::addColumn<bool>("isDue");
    QTest::newRow("first start") << -1 << -1 << true;
    QTest::newRow("every time") << 0 << 0 << true;
    QTest::newRow("six days ago") << 1 << 6 << false;
    QTest::newRow("a week ago") << 1 << 7 << true;
    QTest::newRow("new version") << 2 << -1 << true;
    QTest::newRow("known version") << 2 << 30 << false;
    QTest::newRow("never") << 3 << -1 << false;
    QTest::newRow("nonsense") << 5 << -1 << false;
}

void TestOnboardingDialog::comesWhenItIsDue()
{
    QFETCH(int, frequency);
    QFETCH(int, daysAgo);
    CSettings settings;
    settings.remove("kOnboardingShowFrequencyKey");
    settings.remove("OnboardingWasShown" + productVersion());
    if (daysAgo >= 0)
        COnboardingDialog(nullptr).show();
    if (frequency >= 0)
        settings.setValue("kOnboardingShowFrequencyKey", frequency);
    QTEST(COnboardingDialog::shouldBeShown(QDate::currentDate().addDays(qMax(0, daysAgo))),
          "isDue");
}

void TestOnboardingDialog::showsTheBuiltInPage()
{
    COnboardingDialog dialog(nullptr);
    const auto *page = dialog.findChild<QTextBrowser *>();
    QVERIFY(page && page->toPlainText().contains("Orthane"));
    QVERIFY(!page->toPlainText().contains("Corvane")); // there is no such site
    const QUrl icon("../icons/iav/crop_selected.svg");
    const auto shown =
        page->document()->resource(QTextDocument::ImageResource, icon).value<QPixmap>();
    QCOMPARE(shown.size(),
             QImage(":/icons/iav/crop_selected.svg").size() * qApp->devicePixelRatio());
    dialog.findChild<QComboBox *>("showFrequencyCombo")->setCurrentIndex(3);
    QVERIFY(!COnboardingDialog::shouldBeShown());
}

TEST_CLASS(TestOnboardingDialog)
#include "tst_onboardingdialog.moc"

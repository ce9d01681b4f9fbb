#include "kit/accessibility.h"
#include "onboarding/onboardingdialog.h"
#include "support/httpservice.h"
#include "support/testsuite.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QComboBox>
#include <QTest>
#include <QTextBrowser>

#include <unistd.h>

using JUV_NAMESPACE::CSettings;
using JUV_NAMESPACE::CStorageLocation;

class TestOnboardingDialog : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { CStorageLocation::initializeFromPreferencesFile(); }
    void comesWhenItIsDue_data();
    void comesWhenItIsDue();
    void showsTheBuiltInPage();
    void rootKeepsTheBuiltInPage();
    void showsThePageOfTheMaker();
};

namespace {

constexpr const char *kNoSandbox = "QTWEBENGINE_DISABLE_SANDBOX";

// As the program does for its web view, before there is an application.
[[maybe_unused]] const bool s_sharesContexts = [] {
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
    return true;
}();

/// A page of the maker, which the preferences file names for as long as the object lives.
class Site
{
public:
    Site()
    {
        m_preferences.setValue("Onboarding/Url", m_service.address());
        m_preferences.sync();
    }
    ~Site() { m_preferences.clear(); }

private:
    HttpService m_service{[](const QByteArray &) { return "<html><title>News</title></html>"; }};
    QSettings m_preferences{CStorageLocation::getCurrentPreferencesFilePath(),
                            QSettings::IniFormat};
};

} // namespace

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

void TestOnboardingDialog::rootKeepsTheBuiltInPage()
{
    if (geteuid() != 0)
        QSKIP("Only for root");
    qunsetenv(kNoSandbox);
    const Site site;
    const COnboardingDialog dialog(nullptr);
    QTest::qWait(500); // the site answers at once
    const auto *page = dialog.findChild<QTextBrowser *>();
    QVERIFY(page && !page->toPlainText().contains("Corvane"));
}

void TestOnboardingDialog::showsThePageOfTheMaker()
{
    qputenv(kNoSandbox, "1"); // root can't have one, nor can many containers
    const Site site;
    COnboardingDialog dialog(nullptr);
    dialog.show();
    const auto shownTitle = [&] {
        const QWidget *view = dialog.findChild<QWidget *>("mainView")->findChild<QWidget *>();
        return view->isVisible() ? view->property("title").toString() : QString();
    };
    QTRY_COMPARE_WITH_TIMEOUT(shownTitle(), "News", 30000);
    QVERIFY(!dialog.findChild<QTextBrowser *>());

    // With the keyboard it asks for what screen readers get.
    JUV_NAMESPACE::setUpAccessibility();
    dialog.activateWindow();
    QWidget *page = dialog.findChild<QWidget *>("mainView")->findChild<QWidget *>()->focusProxy();
    page->setFocus();
    QTRY_VERIFY(page->hasFocus());
}

TEST_CLASS(TestOnboardingDialog)
#include "tst_onboardingdialog.moc"

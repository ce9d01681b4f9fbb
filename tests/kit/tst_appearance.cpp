#include "kit/appearance.h"
#include "kit/customjuvappstyle.h"
#include "support/testsuite.h"

#include <QApplication>
#include <QDir>
#include <QFontInfo>
#include <QIcon>
#include <QLabel>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>

using namespace JUV_NAMESPACE;

class TestAppearance : public QObject
{
    Q_OBJECT

private slots:
    void sheetsThatCanNotBeReadAreLeftOut();
    void fontsAreFoundByTheirOldNames_data();
    void fontsAreFoundByTheirOldNames();
    void iconsAreForDarkWindows();
    void pressedButtonsCanStayInPlace();
    void desktopDoesNotChangeTheLook();
};

void TestAppearance::sheetsThatCanNotBeReadAreLeftOut()
{
    const QStringList read = setAppStyleSheet({":/qss/slider.qss", "", ":/no.qss"}, qApp);
    QCOMPARE(read, QStringList(":/qss/slider.qss"));
    QVERIFY(qApp->styleSheet().contains("QSlider"));
    QVERIFY(setAppStyleSheet({}, qApp).isEmpty());
    QVERIFY(!qApp->styleSheet().isEmpty());
    qApp->setStyleSheet({});
}

void TestAppearance::fontsAreFoundByTheirOldNames_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("family");
    QTest::newRow("regular") << "RobotoRegular"
                             << "Roboto";
    QTest::newRow("light") << "RobotoLight"
                           << "Roboto Light";
    QTest::newRow("medium") << "RobotoMedium"
                            << "Roboto Medium";
    QTest::newRow("other") << "OpenSansLight"
                           << "Open Sans Light";
}

void TestAppearance::fontsAreFoundByTheirOldNames()
{
    loadFonts();
    QFETCH(QString, name);
    QFETCH(QString, family);
    QCOMPARE(QFontInfo(QFont(name)).family().toLower(), family.toLower());
}

void TestAppearance::iconsAreForDarkWindows()
{
    const QTemporaryDir folder;
    for (const QString theme : {"plain", "plain-dark", "only"}) {
        QVERIFY(QDir(folder.path()).mkdir(theme));
        QVERIFY(QFile(folder.filePath(theme + "/index.theme")).open(QIODevice::WriteOnly));
    }
    const auto restore =
        qScopeGuard([paths = QIcon::themeSearchPaths(), name = QIcon::themeName()] {
            QIcon::setThemeSearchPaths(paths);
            QIcon::setThemeName(name);
        });
    QIcon::setThemeSearchPaths({folder.path()});
    const std::pair<QString, QString> cases[] = {{"plain", "plain-dark"}, {"only", "only"}};
    for (const auto &[theme, shown] : cases) {
        QIcon::setThemeName(theme);
        preferDarkIcons();
        QCOMPARE(QIcon::themeName(), shown);
    }
}

void TestAppearance::pressedButtonsCanStayInPlace()
{
    const CustomJuvAppStyle style;
    QPushButton button;
    button.setObjectName("button");
    const auto shift = [&] {
        return style.pixelMetric(QStyle::PM_ButtonShiftVertical, {}, &button);
    };
    QVERIFY(shift() != 0);
    CustomJuvAppStyle::disableButtonShift(&button, true);
    QCOMPARE(shift(), 0);
    CustomJuvAppStyle::disableButtonShift(&button, false);
    QVERIFY(shift() != 0);
}

// As KDE does it in all open programs, when its user chooses another theme.
void TestAppearance::desktopDoesNotChangeTheLook()
{
    setUpAppearance(qApp);
    QApplication::setPalette(QPalette(Qt::white));
    QApplication::setStyle("Fusion");
    QApplication::setFont(QFont("Open Sans", 20));
    const QLabel window;
    QTRY_COMPARE(window.palette().color(QPalette::Base), QColor(0x1b1b1b));
    QTRY_COMPARE(window.font().family(), "Roboto");
    QCOMPARE(window.style()->pixelMetric(QStyle::PM_SubMenuOverlap), -1);
    qApp->setStyleSheet({});
}

TEST_CLASS(TestAppearance)
#include "tst_appearance.moc"

#include "controls/balloonmenu.h"
#include "controls/balloonmenubutton.h"
#include "support/testsuite.h"

#include <QTest>

class TestBalloonMenu : public QObject
{
    Q_OBJECT

private slots:
    void placement_data();
    void placement();
    void theButtonIsCheckedWhileItsMenuIsOpen();
};

void TestBalloonMenu::placement_data()
{
    QTest::addColumn<QRect>("target");
    QTest::addColumn<Qt::ArrowType>("arrow");
    QTest::addColumn<QPoint>("corner");
    QTest::addColumn<int>("arrowPos");

    QTest::newRow("below, centred")
        << QRect(400, 100, 40, 20) << Qt::UpArrow << QPoint(370, 120) << -1;
    QTest::newRow("above at the lower edge")
        << QRect(400, 570, 40, 20) << Qt::DownArrow << QPoint(370, 370) << -1;
    QTest::newRow("flush at the left edge")
        << QRect(10, 100, 40, 20) << Qt::UpArrow << QPoint(10, 120) << 19;
    QTest::newRow("flush at the right edge")
        << QRect(750, 100, 40, 20) << Qt::UpArrow << QPoint(690, 120) << 79;
    QTest::newRow("points at what can be seen")
        << QRect(780, 100, 40, 20) << Qt::UpArrow << QPoint(700, 120) << 89;
}

void TestBalloonMenu::placement()
{
    QFETCH(QRect, target);
    const auto place =
        placeBalloon({100, 200}, target, {0, 0, 800, 600}, Qt::UpArrow, BalloonAlignment::Center);
    QVERIFY(place);
    QTEST(place->arrow, "arrow");
    QTEST(place->geometry.topLeft(), "corner");
    QTEST(place->arrowPos, "arrowPos");
}

void TestBalloonMenu::theButtonIsCheckedWhileItsMenuIsOpen()
{
    CBalloonMenuButton button(nullptr);
    button.setCheckable(true);
    QAction action("By name");
    button.addAction(&action);
    QMenu *menu = nullptr;
    connect(&button, &CBalloonMenuButton::menuWasCreated, this,
            [&menu](QMenu *created) { menu = created; });
    button.show();
    button.toggle(); // as screen readers do
    QVERIFY(menu && menu->isVisible());
    QVERIFY(button.isChecked());
    menu->close();
    QVERIFY(!button.isChecked());
}

TEST_CLASS(TestBalloonMenu)
#include "tst_balloonmenu.moc"

#include "kit/basedialog.h"
#include "kit/windowhelpers.h"
#include "support/testsuite.h"

#include <QApplication>
#include <QCloseEvent>
#include <QLabel>
#include <QPlainTextEdit>
#include <QScreen>
#include <QTest>
#include <QVBoxLayout>
#include <QWindow>

using namespace JUV_NAMESPACE;

namespace {

class Dialog : public CBaseDialog
{
public:
    explicit Dialog(QWidget *parent = nullptr) : CBaseDialog(parent)
    {
        auto *content = new QLabel("Content");
        content->setFixedSize(200, 100);
        auto *layout = new QVBoxLayout(this);
        layout->setContentsMargins({});
        layout->addWidget(content);
    }
    using CBaseDialog::fixSize;
    using CBaseDialog::setCornerRadius;
    using CBaseDialog::setHeaderHeight;

    QRect firstPlace; // when it comes on the screen

protected:
    void showEvent(QShowEvent *event) override
    {
        if (firstPlace.isNull())
            firstPlace = geometry();
        CBaseDialog::showEvent(event);
    }
};

void closeByFrame(QWidget &window)
{
    QCloseEvent event;
    QSpontaneKeyEvent::setSpontaneous(&event);
    qApp->notify(window.windowHandle(), &event);
}

} // namespace

class TestBaseDialog : public QObject
{
    Q_OBJECT

private slots:
    void centresOnItsParentOnce();
    void staysOnTheScreen();
    void showsNothingBesideItsCorners();
    void isDraggedByItsHeader_data();
    void isDraggedByItsHeader();
    void frameCanNotCloseAWindowMeanwhile();
};

void TestBaseDialog::centresOnItsParentOnce()
{
    QWidget window;
    window.setGeometry(100, 100, 600, 400);
    QWidget panel(&window);
    window.show();
    Dialog dialog(&panel);
    dialog.show();
    QCOMPARE(dialog.firstPlace, QRect(300, 250, 200, 100));
    QCOMPARE(dialog.geometry(), dialog.firstPlace);

    dialog.move(10, 20);
    dialog.hide();
    dialog.show();
    QCOMPARE(dialog.pos(), QPoint(10, 20));
}

void TestBaseDialog::staysOnTheScreen()
{
    QWidget window;
    const QRect screen = window.screen()->availableGeometry();
    window.setGeometry({screen.center(), screen.size() / 2});
    Dialog dialog(&window);
    auto *explanation = new QLabel("Explanation");
    explanation->setWordWrap(true);
    dialog.layout()->addWidget(explanation);
    for (int i = 0; i < 6; ++i) // which want more height than there is
        dialog.layout()->addWidget(new QPlainTextEdit);
    dialog.fixSize(screen.size() * 2);
    dialog.show();
    QVERIFY(screen.contains(dialog.geometry()));
}

void TestBaseDialog::showsNothingBesideItsCorners()
{
    Dialog dialog;
    dialog.show();
    dialog.fixSize({300, 200});
    const QRegion beside = QRegion(dialog.rect()) - dialog.mask();
    QCOMPARE(beside.boundingRect(), dialog.rect());
    QVERIFY(!beside.intersects(dialog.rect().adjusted(9, 0, -9, 0)));
    QVERIFY(!beside.intersects(dialog.rect().adjusted(0, 9, 0, -9)));

    dialog.setCornerRadius(0);
    dialog.fixSize({300, 250});
    QVERIFY(dialog.mask().isEmpty());
}

void TestBaseDialog::isDraggedByItsHeader_data()
{
    QTest::addColumn<int>("headerHeight");
    QTest::addColumn<int>("y");
    QTest::addColumn<Qt::MouseButton>("button");
    QTest::addColumn<bool>("moves");
    QTest::newRow("anywhere") << 0 << 90 << Qt::LeftButton << true;
    QTest::newRow("last row of the header") << 40 << 40 << Qt::LeftButton << true;
    QTest::newRow("below the header") << 40 << 41 << Qt::LeftButton << false;
    QTest::newRow("other button") << 0 << 10 << Qt::RightButton << false;
}

void TestBaseDialog::isDraggedByItsHeader()
{
    QFETCH(int, headerHeight);
    QFETCH(int, y);
    QFETCH(Qt::MouseButton, button);
    Dialog dialog;
    dialog.setHeaderHeight(headerHeight);
    dialog.show();
    const QPoint start = dialog.pos();
    QTest::mousePress(&dialog, button, {}, {20, y});
    QTest::mouseMove(&dialog, {50, y + 7});
    const QPoint moved = dialog.pos() - start;
    QTest::mouseRelease(&dialog, button, {}, {20, y});
    QTEST(moved == QPoint(30, 7), "moves");

    const QPoint released = dialog.pos();
    QTest::mouseMove(&dialog, {90, y});
    QCOMPARE(dialog.pos(), released);
}

void TestBaseDialog::frameCanNotCloseAWindowMeanwhile()
{
    QWidget window;
    window.show();
    enableWindowCloseButton(&window, false);
    closeByFrame(window);
    QVERIFY(window.isVisible());
    enableWindowCloseButton(&window, true);
    closeByFrame(window);
    QVERIFY(!window.isVisible());

    window.show();
    enableWindowCloseButton(&window, false);
    QVERIFY(window.close());
}

TEST_CLASS(TestBaseDialog)
#include "tst_basedialog.moc"

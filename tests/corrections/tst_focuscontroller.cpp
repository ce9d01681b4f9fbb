#include "corrections/focuscontroller.h"
#include "support/testsuite.h"

#include <QGraphicsView>
#include <QGraphicsWidget>
#include <QLineEdit>
#include <QTest>
#include <QVBoxLayout>

class TestFocusController : public QObject
{
    Q_OBJECT

private slots:
    void tabFollowsTheList();
    void itemsHaveTabOnlyWithTheKeyboard();
};

void TestFocusController::tabFollowsTheList()
{
    QWidget window;
    auto *layout = new QVBoxLayout(&window);
    QLineEdit *edits[5];
    for (QLineEdit *&edit : edits)
        layout->addWidget(edit = new QLineEdit);
    const auto &[first, second, hidden, last, outside] = edits;
    hidden->hide();
    const FocusController controller({last, hidden, second, first}, &window);
    window.show();
    window.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&window));

    QTest::mouseClick(last, Qt::LeftButton);
    QTest::keyClick(last, Qt::Key_Tab);
    QVERIFY(second->hasFocus());
    QTest::keyClick(second, Qt::Key_Tab);
    QTest::keyClick(first, Qt::Key_Tab);
    QVERIFY(last->hasFocus());
    QTest::keyClick(last, Qt::Key_Backtab);
    QVERIFY(first->hasFocus());

    // Elsewhere the window's own order counts.
    QTest::mouseClick(outside, Qt::LeftButton);
    QTest::keyClick(outside, Qt::Key_Backtab);
    QVERIFY(last->hasFocus());
}

void TestFocusController::itemsHaveTabOnlyWithTheKeyboard()
{
    QWidget window;
    auto *layout = new QVBoxLayout(&window);
    QGraphicsScene scene;
    auto *view = new QGraphicsView(&scene);
    auto *item = new QGraphicsWidget;
    item->setFlag(QGraphicsItem::ItemIsFocusable);
    scene.addItem(item);
    auto *first = new QLineEdit;
    auto *second = new QLineEdit;
    for (QWidget *widget : QList<QWidget *>{view, first, second})
        layout->addWidget(widget);
    const FocusController controller({item}, &window);
    window.show();
    window.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&window));

    view->setFocus();
    QEvent press(kItemPressEvent);
    QCoreApplication::sendEvent(item, &press);
    QTest::keyClick(view, Qt::Key_Tab);
    QVERIFY(item->hasFocus() && view->hasFocus());
    first->setFocus(); // as undoing does
    QTest::keyClick(first, Qt::Key_Tab);
    QVERIFY(second->hasFocus());
}

TEST_CLASS(TestFocusController)
#include "tst_focuscontroller.moc"

#include "corrections/focuscontroller.h"
#include "support/testsuite.h"

#include <QLineEdit>
#include <QTest>
#include <QVBoxLayout>

class TestFocusController : public QObject
{
    Q_OBJECT

private slots:
    void tabFollowsTheList();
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

TEST_CLASS(TestFocusController)
#include "tst_focuscontroller.moc"

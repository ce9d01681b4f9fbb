#include "controls/clickfocus.h"
#include "controls/panelscroll.h"
#include "controls/spinbox.h"
#include "controls/styledcombobox.h"
#include "support/testsuite.h"

#include <QAbstractItemView>
#include <QScrollArea>
#include <QScrollBar>
#include <QTest>
#include <QVBoxLayout>
#include <QWheelEvent>

namespace {

void turnWheel(QWidget *under, QPointF mouse, int turn = -120)
{
    QWheelEvent event(under->mapFromGlobal(mouse), mouse, {}, {0, turn}, {}, {}, Qt::NoScrollPhase,
                      false);
    QSpontaneKeyEvent::setSpontaneous(&event); // others don't reach the parents
    qApp->notify(under, &event);
}

QPointF middleOf(const QWidget &field)
{
    return field.mapToGlobal(QPointF(field.rect().center()));
}

} // namespace

class TestFields : public QObject
{
    Q_OBJECT

private slots:
    void theWheelPassesFieldsWithoutFocus();
    void theWheelGoesOnScrolling();
};

void TestFields::theWheelPassesFieldsWithoutFocus()
{
    QScrollArea area;
    auto *panel = new QWidget;
    auto *list = new CStyledComboBox;
    list->addItems({"one", "two", "three"});
    auto *number = new SpinBox;
    number->setValue(50);
    auto *layout = new QVBoxLayout(panel);
    layout->addWidget(list);
    layout->addWidget(number);
    layout->addSpacing(1000);
    area.setWidget(panel);
    area.show();
    area.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&area));
    area.setFocus();

    const auto turnWheelOver = [](QWidget *field, int turn = -120) {
        turnWheel(field, middleOf(*field), turn);
    };
    for (QWidget *field : QList<QWidget *>{list, number}) {
        area.verticalScrollBar()->setValue(0);
        turnWheelOver(field);
        turnWheelOver(field); // the first hasn't given it the focus
        QVERIFY(area.verticalScrollBar()->value() > 0);
    }
    QCOMPARE(list->currentIndex(), 0);
    QCOMPARE(number->value(), 50);

    for (QWidget *field : QList<QWidget *>{list, number}) {
        field->setFocus();
        for (int i = 0; i < 3; ++i) // as a touchpad reports a notch
            turnWheelOver(field, -40);
    }
    QCOMPARE(list->currentIndex(), 1);
    QCOMPARE(number->value(), 49);

    // A list that leaves the keyboard elsewhere has the wheel after a click, until the next one.
    leaveKeyboardOnClick(*panel);
    area.setFocus();
    QTest::mouseClick(list, Qt::LeftButton);
    QTest::keyClick(list->view(), Qt::Key_Escape);
    QVERIFY(area.hasFocus());
    turnWheelOver(list);
    QCOMPARE(list->currentIndex(), 2);
    QTest::mouseClick(panel, Qt::LeftButton, {}, panel->rect().bottomLeft());
    list->setCurrentIndex(0);
    turnWheelOver(list);
    QCOMPARE(list->currentIndex(), 0);
}

void TestFields::theWheelGoesOnScrolling()
{
    QScrollArea area;
    new PanelScroll(area);
    auto *panel = new QWidget;
    panel->resize(100, 2000);
    auto *list = new CStyledComboBox(panel);
    list->addItems({"one", "two", "three", "four"});
    area.setWidget(panel);
    area.show();
    area.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&area));
    list->setFocus(); // and with it the wheel
    const QPointF mouse = middleOf(*list);
    turnWheel(list, mouse);
    QCOMPARE(list->currentIndex(), 1);

    const auto scrollToList = [&] {
        turnWheel(panel, mouse);
        const int before = area.verticalScrollBar()->value();
        turnWheel(list, mouse + QPointF(1, 1)); // a hand isn't that steady
        return area.verticalScrollBar()->value() > before;
    };
    QVERIFY(scrollToList());
    QCOMPARE(list->currentIndex(), 1);
    for (const QPointF to : {mouse + QPointF(30, 0), mouse}) {
        QMouseEvent move(QEvent::MouseMove, panel->mapFromGlobal(to), to, Qt::NoButton, {}, {});
        QCoreApplication::sendEvent(panel, &move);
    }
    turnWheel(list, mouse);
    QCOMPARE(list->currentIndex(), 2);

    QVERIFY(scrollToList());
    QTest::mouseClick(panel, Qt::LeftButton); // as one on a control
    turnWheel(list, mouse);
    QCOMPARE(list->currentIndex(), 3);
}

TEST_CLASS(TestFields)
#include "tst_fields.moc"

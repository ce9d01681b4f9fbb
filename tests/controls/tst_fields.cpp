#include "controls/clickfocus.h"
#include "controls/spinbox.h"
#include "controls/styledcombobox.h"
#include "support/testsuite.h"

#include <QAbstractItemView>
#include <QScrollArea>
#include <QScrollBar>
#include <QTest>
#include <QVBoxLayout>
#include <QWheelEvent>

class TestFields : public QObject
{
    Q_OBJECT

private slots:
    void theWheelPassesFieldsWithoutFocus();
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
        const QPointF at = field->rect().center();
        QWheelEvent event(at, field->mapToGlobal(at), {}, {0, turn}, {}, {}, Qt::NoScrollPhase,
                          false);
        QSpontaneKeyEvent::setSpontaneous(&event); // others don't reach the parents
        qApp->notify(field, &event);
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

TEST_CLASS(TestFields)
#include "tst_fields.moc"

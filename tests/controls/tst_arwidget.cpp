#include "controls/arwidget.h"
#include "support/testsuite.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTest>
#include <QVBoxLayout>

class TestARWidget : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void parsing_data();
    void parsing();
    void aTypedRatioIsChosenAndKept();
    void sizesOfPrintsAreRatios();
    void aRatioOfTheListIsNotAddedAgain();
    void leavingRestoresTheRatioInForce_data();
    void leavingRestoresTheRatioInForce();
    void onlyTheLatestFiveAreKept();
    void returnChoosesFromTheList();

private:
    void type(const QString &text);
    int addCustomRow() const;

    std::unique_ptr<QWidget> m_window;
    ARWidget *m_widget;
    QLineEdit *m_edit;
};

static const QList<AspectRatio> kRatios{
    {"Unconstrained", -1}, {"Preserve", 0}, {"16/9", 16.0 / 9}, {"3/2", 1.5}};

void TestARWidget::init()
{
    m_window = std::make_unique<QWidget>();
    m_widget = new ARWidget;
    m_widget->setAspectRatios(kRatios);
    m_edit = m_widget->findChild<QLineEdit *>();
    auto *layout = new QVBoxLayout(m_window.get());
    layout->addWidget(m_widget);
    layout->addSpacing(50);
    m_window->show();
    QApplication::setActiveWindow(m_window.get());
}

int TestARWidget::addCustomRow() const
{
    return m_widget->comboBox()->findText("Add Custom...");
}

void TestARWidget::type(const QString &text)
{
    m_widget->selectEntry(addCustomRow(), true);
    QTest::keyClicks(m_edit, text);
    QTest::keyClick(m_edit, Qt::Key_Return);
}

void TestARWidget::parsing_data()
{
    QTest::addColumn<QString>("label");
    QTest::addColumn<double>("ratio");

    QTest::newRow("1920/1080") << "16/9" << 16.0 / 9;
    QTest::newRow("300/2") << "10/1" << 10.0;
    QTest::newRow("2/9999999") << "1/10" << 0.1;
    for (const char *refused : {"", "3", "3/", "0/2", "3/0", "a/b", "3/2 ", "12345678/1"})
        QTest::newRow(refused) << "" << 0.0;
}

void TestARWidget::parsing()
{
    const AspectRatio parsed = ARModel::parseRatio(QTest::currentDataTag()).value_or(AspectRatio{});
    QTEST(parsed.label, "label");
    QTEST(parsed.ratio, "ratio");
}

void TestARWidget::aTypedRatioIsChosenAndKept()
{
    const QSignalSpy changes(m_widget, &ARWidget::aspectRatioChanged);
    m_widget->selectEntry(addCustomRow(), true);
    QTest::keyClicks(m_edit, "032");
    QTest::mouseClick(m_edit, Qt::LeftButton);
    QTest::keyClicks(m_edit, "/9");
    QCOMPARE(m_widget->currentAspectRatio(), 0.0);
    QTest::keyClick(m_edit, Qt::Key_Return);
    QCOMPARE(m_widget->currentAspectRatio(), 32.0 / 9);
    QCOMPARE(m_widget->comboBox()->currentText(), "32/9");
    QCOMPARE(changes, (QList<QVariantList>{{32.0 / 9}}));

    ARWidget restarted;
    restarted.setAspectRatios(kRatios);
    restarted.setCurrentAspectRatio(3.5556);
    QCOMPARE(restarted.comboBox()->currentText(), "32/9");
}

void TestARWidget::sizesOfPrintsAreRatios()
{
    for (const QString size : {"13x18", "24X30", "10×15", "16:10", "16 : 10"}) {
        m_widget->selectEntry(addCustomRow(), true);
        QTest::keyClicks(m_edit, size);
        const QString typed = m_edit->text();
        QCOMPARE(typed, size.left(2) + '/' + size.right(2));
        QTest::keyClick(m_edit, Qt::Key_Return);
        QCOMPARE(m_widget->currentAspectRatio(), ARModel::parseRatio(typed)->ratio);
    }
}

void TestARWidget::aRatioOfTheListIsNotAddedAgain()
{
    const int rows = m_widget->comboBox()->count();
    type("6/4");
    QCOMPARE(m_widget->comboBox()->currentText(), "3/2");
    QCOMPARE(m_widget->comboBox()->count(), rows);
}

void TestARWidget::leavingRestoresTheRatioInForce_data()
{
    QTest::addColumn<int>("key");
    QTest::newRow("press elsewhere") << 0;
    QTest::newRow("escape") << int(Qt::Key_Escape);
    QTest::newRow("back up the list") << int(Qt::Key_Up);
}

void TestARWidget::leavingRestoresTheRatioInForce()
{
    QFETCH(int, key);
    m_widget->selectEntry(2, false);
    const QSignalSpy changes(m_widget, &ARWidget::aspectRatioChanged);
    m_widget->selectEntry(addCustomRow(), true);
    QTest::keyClicks(m_edit, "7/");
    if (key == 0)
        QTest::mouseClick(m_window.get(), Qt::LeftButton, {}, m_window->rect().bottomLeft());
    else
        QTest::keyClick(m_edit, Qt::Key(key));
    QVERIFY(m_edit->isHidden());
    QCOMPARE(m_widget->comboBox()->currentText(), "16/9");
    QCOMPARE(m_widget->currentAspectRatioIndex(), 2);
    QCOMPARE(changes.size(), 0);
}

void TestARWidget::onlyTheLatestFiveAreKept()
{
    for (int i = 1; i <= 6; ++i)
        type(QString("%1/7").arg(i));
    const QComboBox &list = *m_widget->comboBox();
    QCOMPARE(list.count(), addCustomRow() + 1 + 5);
    QCOMPARE(list.itemText(addCustomRow() + 1), "6/7");
    QCOMPARE(list.itemText(list.count() - 1), "2/7");
}

void TestARWidget::returnChoosesFromTheList()
{
    QSignalSpy changed(m_widget, &ARWidget::aspectRatioChanged);
    m_widget->comboBox()->showPopup();
    QAbstractItemView *list = m_widget->comboBox()->view();
    QTest::keyClick(list, Qt::Key_Down);
    QTest::keyClick(list, Qt::Key_Return);
    QVERIFY(!list->isVisible());
    QCOMPARE(changed.count(), 1);
    QCOMPARE(m_widget->currentAspectRatio(), 16.0 / 9);
}

TEST_CLASS(TestARWidget)
#include "tst_arwidget.moc"

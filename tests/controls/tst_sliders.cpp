#include "bridge/enginekeys.h"
#include "controls/bubblesliders.h"
#include "controls/clickfocus.h"
#include "controls/internalslider.h"
#include "controls/serializablecheckbox.h"
#include "kit/accessibility.h"
#include "support/testsuite.h"

#include <QAccessible>
#include <QDialog>
#include <QLineEdit>
#include <QShortcut>
#include <QSignalSpy>
#include <QTest>
#include <QVBoxLayout>
#include <QWheelEvent>

class TestSliders : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { JUV_NAMESPACE::setUpAccessibility(); }
    void init();
    void cleanup();

    void aDragReportsOnceAtItsEnd();
    void aMessageEndsADrag();
    void theHandleKeepsItsGrip();
    void aDoubleClickOnTheHandleResets();
    void keysAndWheelChangeTheValue();
    void theWheelPassesSlidersNotClicked();
    void aTypedValueMovesTheSlider();
    void clicksLeaveTheKeyboardElsewhere();
    void typingReportsOnceAtItsEnd();
    void numbersFollowTheLanguage();
    void returnKeepsAnUntouchedValue();
    void theBubbleComesAndGoes();
    void theBubbleGoesWhenThePanelScrolls();
    void theBubbleDiesWithItsSlider();
    void theProgramMovesItSilently();
    void voiceControlUsesTheNumbersShown();
    void statesSurvive();
    void damagedStatesChangeNothing();

private:
    QPoint handle() const { return m_slider->slider()->handleRect().center(); }
    QWidget *bubble() const { return m_panel->findChild<QWidget *>("bubbleWidget"); }
    QLineEdit *openEditor();

    std::unique_ptr<QWidget> m_panel;
    CFloatBubbleCESlider *m_slider;
    CIntegerBubbleCESlider *m_other;
    std::unique_ptr<QSignalSpy> m_values;
    std::unique_ptr<QSignalSpy> m_reports;
};

void TestSliders::init()
{
    QLocale::setDefault(QLocale::c());
    m_panel = std::make_unique<QWidget>();
    m_slider = new CFloatBubbleCESlider(m_panel.get());
    m_other = new CIntegerBubbleCESlider(m_panel.get());
    auto *layout = new QVBoxLayout(m_panel.get());
    layout->setContentsMargins(40, 40, 40, 400);
    layout->addWidget(m_slider);
    layout->addWidget(m_other);
    for (ColorBubbleCESlider *slider : m_panel->findChildren<ColorBubbleCESlider *>())
        slider->setBubbleParent(m_panel.get());
    m_slider->setCEParameter(CeKeys::KeystoningHorizon);
    m_slider->initialize({"Angle", -200, 200, 0, 1, -100, 100});
    m_other->initialize({"Ratio", 0, 100, 20, 1, 0, 0});

    m_panel->resize(500, 600);
    m_panel->show();
    QApplication::setActiveWindow(m_panel.get());

    m_values = std::make_unique<QSignalSpy>(
        m_slider, qOverload<CCEDualString, double>(&CESlider::parameterChanged));
    m_reports = std::make_unique<QSignalSpy>(m_slider, &CESlider::valueChangedManually);
}

void TestSliders::cleanup()
{
    m_panel.reset();
}

QLineEdit *TestSliders::openEditor()
{
    QTest::mouseClick(m_slider->slider(), Qt::LeftButton, {}, handle());
    QTest::mouseClick(bubble(), Qt::LeftButton);
    return bubble()->findChild<QLineEdit *>();
}

void TestSliders::aDragReportsOnceAtItsEnd()
{
    CInternalSlider *slider = m_slider->slider();
    const QPoint from = handle();
    QTest::mousePress(slider, Qt::LeftButton, {}, from);
    QTest::mouseMove(slider, from + QPoint(20, 0));
    QTest::mouseMove(slider, from + QPoint(50, 0));
    QVERIFY(m_values->size() > 1);
    QCOMPARE(m_reports->size(), 0);
    QTest::mouseRelease(slider, Qt::LeftButton, {}, from + QPoint(50, 0));
    QVERIFY(m_slider->getLogicValue() > 0);
    QCOMPARE(m_values->last().at(1).toDouble(), m_slider->getLogicValue());
    QCOMPARE(m_reports->size(), 1);

    const QPoint again = handle();
    QTest::mousePress(slider, Qt::LeftButton, {}, again);
    QTest::mouseMove(slider, again + QPoint(20, 0));
    QTest::mouseMove(slider, again);
    QTest::mouseRelease(slider, Qt::LeftButton, {}, again);
    QCOMPARE(m_reports->size(), 1);
}

void TestSliders::aMessageEndsADrag()
{
    QTest::mousePress(m_slider->slider(), Qt::LeftButton, {}, handle());
    QTest::mouseMove(m_slider->slider(), handle() + QPoint(50, 0));
    QDialog message(m_panel.get());
    message.open();
    QTest::mouseRelease(&message, Qt::LeftButton);
    message.close();
    QCOMPARE(m_reports->size(), 0);
    QTRY_COMPARE(m_reports->size(), 1);
}

void TestSliders::theHandleKeepsItsGrip()
{
    CInternalSlider *slider = m_slider->slider();
    const auto dragged = [&](int grip) {
        m_slider->setVisualValue(0, false);
        const QPoint from = handle() + QPoint(grip, 0);
        QTest::mousePress(slider, Qt::LeftButton, {}, from);
        const int pressed = slider->value();
        QTest::mouseMove(slider, from + QPoint(20, 0));
        QTest::mouseRelease(slider, Qt::LeftButton, {}, from + QPoint(20, 0));
        return QPoint(pressed, slider->value());
    };
    const QPoint expected = dragged(0);
    QVERIFY(expected.y() > 0);
    QCOMPARE(dragged(4), expected);
    QCOMPARE(dragged(-4), expected);

    m_reports->clear();
    QTest::mouseClick(slider, Qt::LeftButton, {}, handle() + QPoint(4, 0));
    QCOMPARE(slider->value(), expected.y());
    QCOMPARE(m_reports->size(), 0);
    const QPoint groove = handle() + QPoint(60, 0);
    QTest::mouseClick(slider, Qt::LeftButton, {}, groove);
    QVERIFY((handle() - groove).manhattanLength() <= 1);
    QCOMPARE(m_reports->size(), 1);
}

void TestSliders::aDoubleClickOnTheHandleResets()
{
    m_slider->setValue(50.0, false);
    const QPoint at = handle();
    QTest::mouseClick(m_slider->slider(), Qt::LeftButton, {}, at);
    QCOMPARE(m_reports->size(), 0);
    QTest::mouseDClick(m_slider->slider(), Qt::LeftButton, {}, at);
    QTest::mouseRelease(m_slider->slider(), Qt::LeftButton, {}, at);
    QCOMPARE(m_slider->getLogicValue(), 0.0);
    QCOMPARE(m_reports->size(), 1);
}

void TestSliders::keysAndWheelChangeTheValue()
{
    const auto wheel = [this](QPoint turn) {
        const QPointF at = handle();
        QWheelEvent event(at, m_slider->slider()->mapToGlobal(at), {}, turn, {}, {},
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(m_slider->slider(), &event);
        return m_slider->slider()->value();
    };
    QTest::mouseClick(m_slider->slider(), Qt::LeftButton, {}, handle());
    QTest::keyClick(m_slider->slider(), Qt::Key_Right);
    QCOMPARE(m_slider->getLogicValue(), 0.5);
    QTest::keyClick(m_slider->slider(), Qt::Key_Down);
    QTest::keyClick(m_slider->slider(), Qt::Key_PageUp);
    QCOMPARE(m_slider->slider()->value(), 20);
    QCOMPARE(m_reports->size(), 3);

    QCOMPARE(wheel({0, 120}), 40);
    QCOMPARE(wheel({120, 0}), 20);
    QCOMPARE(m_reports->size(), 5);
    for (const int position : {20, 20, 40}) // a touchpad turns a little at a time
        QCOMPARE(wheel({0, 40}), position);
    QCOMPARE(wheel({0, 0}), 40);
    QCOMPARE(m_reports->size(), 6);
}

void TestSliders::theWheelPassesSlidersNotClicked()
{
    QTest::mouseClick(m_other->slider(), Qt::LeftButton, {}, {5, 15});
    QObject *slider = m_slider->slider();
    QWheelEvent event(handle(), m_slider->slider()->mapToGlobal(handle()), {}, {0, 120}, {}, {},
                      Qt::NoScrollPhase, false);
    slider->event(&event);
    QVERIFY(!event.isAccepted()); // the panel scrolls
    QCOMPARE(m_slider->getLogicValue(), 0.0);
}

void TestSliders::aTypedValueMovesTheSlider()
{
    // The main window applies a tool by this key.
    const QShortcut shortcut(Qt::Key_Return, m_panel.get());
    const QSignalSpy shortcuts(&shortcut, &QShortcut::activated);
    m_slider->setValue(-100.0, false);
    QLineEdit *editor = openEditor();
    QCOMPARE(editor->text(), "-100.0");
    QTest::keyClicks(editor, "-");
    QCOMPARE(m_slider->getLogicValue(), -100.0);
    QTest::keyClicks(editor, "12.5");
    QCOMPARE(m_slider->getLogicValue(), -12.5);
    QCOMPARE(editor->text(), "-12.5");
    QTest::keyClick(editor, Qt::Key_Return);
    QCOMPARE(m_slider->getLogicValue(), -12.5);
    QVERIFY(m_slider->slider()->hasFocus());
    QCOMPARE(shortcuts.size(), 0);

    m_reports->clear();
    editor = openEditor();
    QTest::keyClicks(editor, "7");
    QCOMPARE(m_slider->getLogicValue(), 7.0);
    QTest::keyClick(editor, Qt::Key_Escape);
    QVERIFY(m_slider->slider()->hasFocus());
    QCOMPARE(m_slider->getLogicValue(), -12.5);
    QCOMPARE(m_reports->size(), 0);
}

void TestSliders::clicksLeaveTheKeyboardElsewhere()
{
    leaveKeyboardOnClick(*m_panel);
    m_other->slider()->setFocus();
    QTest::mouseClick(m_slider, Qt::LeftButton, {}, {1, 1}); // on the caption
    QWheelEvent wheel(handle(), m_slider->slider()->mapToGlobal(handle()), {}, {0, 120}, {}, {},
                      Qt::NoScrollPhase, false);
    QApplication::sendEvent(m_slider->slider(), &wheel);
    QCOMPARE(m_slider->slider()->value(), 20);
    QVERIFY(m_other->slider()->hasFocus());

    QLineEdit *const editor = openEditor();
    QTest::keyClicks(editor, "7");
    QTest::keyClick(editor, Qt::Key_Return);
    QVERIFY(m_other->slider()->hasFocus());
    editor->setFocus(); // the window does, after it was locked
    QVERIFY(m_other->slider()->hasFocus());
}

void TestSliders::typingReportsOnceAtItsEnd()
{
    QTest::keyClicks(openEditor(), "105");
    QCOMPARE(m_values->size(), 2); // 1 and 10; the range ends at 100
    QCOMPARE(m_reports->size(), 0);
    QTest::keyClick(bubble()->findChild<QLineEdit *>(), Qt::Key_Return);
    QCOMPARE(m_reports->size(), 1);

    QTest::keyClicks(openEditor(), "25");
    m_other->slider()->setFocus();
    QCOMPARE(m_slider->getLogicValue(), 25.0);
    QCOMPARE(m_reports->size(), 2);
    openEditor();
    m_other->slider()->setFocus();
    QCOMPARE(m_reports->size(), 2);
}

void TestSliders::numbersFollowTheLanguage()
{
    m_slider->setValue(-12.5, false);
    QTest::mouseClick(m_slider->slider(), Qt::LeftButton, {}, handle());
    QLocale::setDefault(QLocale::German); // while the window is open
    QLineEdit *editor = openEditor();
    QCOMPARE(editor->text(), "-12,5");
    QTest::keyClicks(editor, "7,5");
    QCOMPARE(m_slider->getLogicValue(), 7.5);
}

void TestSliders::returnKeepsAnUntouchedValue()
{
    m_slider->initialize({"Fine", 0, 1000, 0, 1, 0, 10});
    m_slider->setVisualValue(123, false); // shows as 1.2
    QLineEdit *editor = openEditor();
    const qsizetype before = m_reports->size();
    QTest::keyClick(editor, Qt::Key_Return);
    QCOMPARE(m_slider->slider()->value(), 123);
    QCOMPARE(m_reports->size(), before + 1);
}

void TestSliders::theBubbleComesAndGoes()
{
    QTest::mouseClick(m_slider->slider(), Qt::LeftButton, {}, handle());
    QVERIFY(bubble()->isVisible());
    const int x = bubble()->x();
    m_slider->setValue(100.0, false);
    QVERIFY(bubble()->x() > x);
    QTest::mouseClick(m_panel.get(), Qt::LeftButton, {}, {10, 300});
    QVERIFY(!bubble()->isVisible());
}

void TestSliders::theBubbleGoesWhenThePanelScrolls()
{
    QWidget window;
    window.resize(m_panel->size());
    QWidget scrolled(&window);
    scrolled.resize(m_panel->size());
    m_panel->setParent(&scrolled);
    const auto released = qScopeGuard([this] { m_panel->setParent(nullptr); });
    window.setFocus(); // which would keep the bubble of a slider
    window.show();
    QVERIFY(QTest::qWaitForWindowExposed(&window));
    const QPoint mouse = m_slider->slider()->mapToGlobal(handle());
    QCursor::setPos(mouse);
    QTRY_VERIFY(bubble() && bubble()->isVisible());
    scrolled.move(0, -60);
    QVERIFY(!bubble()->isVisible());
    scrolled.move(0, 0);
    QCursor::setPos(mouse + QPoint(1, 0));
    QTRY_VERIFY(bubble()->isVisible());
}

void TestSliders::theBubbleDiesWithItsSlider()
{
    openEditor();
    delete m_slider;
    QVERIFY(!bubble());
    QTest::mouseClick(m_panel.get(), Qt::LeftButton, {}, {10, 300});
}

void TestSliders::theProgramMovesItSilently()
{
    m_slider->setValue(30.0, false);
    m_slider->setValue(500.0, true);
    QCOMPARE(m_slider->getLogicValue(), 30.0);
    QCOMPARE(m_values->size(), 0);
    m_slider->reset();
    QCOMPARE(m_values->size(), 1);
    QCOMPARE(m_reports->size(), 0);
}

void TestSliders::voiceControlUsesTheNumbersShown()
{
    m_slider->initialize({"Rotation", -900, 900, 0, 1, -90, 90});
    QAccessibleValueInterface *const access =
        QAccessible::queryAccessibleInterface(m_slider->slider())->valueInterface();
    QCOMPARE(access->minimumValue().toDouble(), -90.0);
    QCOMPARE(access->maximumValue().toDouble(), 90.0);
    QCOMPARE(access->minimumStepSize().toString(), "0.1");
    for (const auto &[wanted, told] : {std::pair(3.3, "3.3"), {200.0, "90"}, {-200.0, "-90"}}) {
        m_reports->clear();
        access->setCurrentValue(wanted);
        QCOMPARE(access->currentValue().toString(), told);
        QCOMPARE(m_reports->size(), 1);
    }
    access->setCurrentValue(-90);
    QCOMPARE(m_reports->size(), 1);
}

void TestSliders::statesSurvive()
{
    m_slider->setVisualValue(-70);
    m_slider->setVisible(false);
    const QByteArray state = m_slider->serializeExclusive();
    m_slider->reset();
    m_slider->setVisible(true);
    m_slider->deserializeExclusive(state, false, {});
    QCOMPARE(m_slider->slider()->value(), -70);
    QVERIFY(!m_slider->isControlVisible());

    m_slider->setProperty("Hidden", true);
    m_slider->setVisible(true);
    QVERIFY(!m_slider->isControlVisible());
}

void TestSliders::damagedStatesChangeNothing()
{
    SerializableCheckBox box;
    box.setChecked(true);
    m_slider->setVisualValue(-70);
    for (const QByteArray &state : {QByteArray(), QByteArray("\0\0\0", 3)}) {
        m_slider->deserializeExclusive(state, false, {});
        QCOMPARE(m_slider->slider()->value(), -70);
        QVERIFY(m_slider->isControlVisible());
        box.deserializeExclusive(state, false, {});
        QVERIFY(box.isChecked() && box.isEnabled());
    }
}

TEST_CLASS(TestSliders)
#include "tst_sliders.moc"

#include "editor/undocontroller.h"
#include "program.h"
#include "support/testsuite.h"
#include "utils/storagelocation.h"

#include <QWindow>

using Deeds = std::function<void(Program &)>;
Q_DECLARE_METATYPE(Deeds)

namespace {

/// As the system does: the window decides who gets it.
void press(const Program &program, int key, Qt::KeyboardModifiers modifiers = {})
{
    QTest::keyClick(program.window.windowHandle(), Qt::Key(key), modifiers);
}

} // namespace

/// Where keys go after what people did before.
class TestKeys : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void afterDeeds_data();
    void afterDeeds();
};

void TestKeys::initTestCase()
{
    JUV_NAMESPACE::CStorageLocation::initializeFromPreferencesFile();
}

void TestKeys::afterDeeds_data()
{
    QTest::addColumn<Deeds>("deeds"); // and what they lead to
    const auto add = [](const char *name, const Deeds &deeds) { QTest::newRow(name) << deeds; };

    add("Ctrl+Y after undoing", [](Program &program) {
        QVERIFY(program.rotate());
        const QUndoStack &steps = *CUndoController::instance().stack();
        const int index = steps.index();
        press(program, Qt::Key_Z, Qt::ControlModifier);
        QCOMPARE(steps.index(), index - 1);
        press(program, Qt::Key_Y, Qt::ControlModifier);
        QCOMPARE(steps.index(), index);
    });
}

void TestKeys::afterDeeds()
{
    QFETCH(const Deeds, deeds);
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.window.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&program.window));
    deeds(program);
}

TEST_CLASS(TestKeys)
#include "tst_keys.moc"

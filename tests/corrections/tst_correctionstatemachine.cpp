#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "corrections/correctionstatemachine.h"
#include "support/testsuite.h"

#include <QTest>

using namespace CorrectionIds;
using enum UserAction;

class TestCorrectionStateMachine : public QObject
{
    Q_OBJECT

private slots:
    void nextState_data();
    void nextState();
    void resetSparesTheCrop();
    void unknownActionClosesTheTool();
};

namespace {

const QStringList kModules{Keystoning, Horizon, Crop, Warp, Anamorphosis, TiltShift, Distortion};

CCorrectionsState stateWith(const QStringList &active, const QString &current)
{
    CCorrectionsState state;
    for (const QString &module : kModules)
        state.moduleActivity[module] = active.contains(module);
    state.currentCorrectionId = current;
    return state;
}

} // namespace

void TestCorrectionStateMachine::nextState_data()
{
    QTest::addColumn<QString>("module");
    QTest::addColumn<UserAction>("action");
    QTest::addColumn<QString>("current");
    QTest::addColumn<bool>("wasOn");
    QTest::addColumn<bool>("isOn");
    QTest::addColumn<QString>("nextCurrent");
    QTest::addColumn<QString>("applied");

    QString module;
    const auto row = [&](UserAction action, const QString &current, bool wasOn, bool isOn,
                         const QString &nextCurrent, const QString &applied = None) {
        QTest::addRow("%s, %s, while %s", qPrintable(module), qPrintable(toString(action)),
                      qPrintable(current))
            << module << action << current << wasOn << isOn << nextCurrent << applied;
    };

    for (const QString &withoutTool : {Anamorphosis, Distortion}) {
        module = withoutTool;
        row(ModuleActivate, None, false, true, None);
        row(SpecificCorrectionActivated, Warp, false, true, Warp);
        row(ModuleDeactivate, Warp, true, false, Warp);
        row(CorrectionApplyed, Warp, true, true, Warp);
        row(ModuleReset, Warp, true, true, Warp);
        row(AdditionalControlTouched, None, false, false, None);
        row(AdditionalControlTouched, Warp, false, false, Warp);
    }

    for (const QString &tool : {Horizon, Keystoning, Warp, TiltShift, Crop}) {
        module = tool;
        const QString other = tool == Horizon ? Keystoning : Horizon;
        row(ModuleActivate, other, false, true, other);
        row(ModuleDeactivate, other, true, false, other);
        row(ModuleDeactivate, tool, true, false, None, tool);
        row(ModuleReset, tool, true, true, tool);
        row(SpecificCorrectionActivated, None, false, true, tool);
        row(SpecificCorrectionActivated, other, false, true, tool, other);
        row(CorrectionReset, tool, true, true, tool);
        row(CorrectionCancel, tool, true, true, tool);
        // Miniature and crop apply themselves when asked to.
        row(CorrectionApplyed, tool, true, true, None,
            tool == TiltShift || tool == Crop ? None : tool);
        if (tool == Warp)
            continue; // its sliders belong to the open tool
        row(AdditionalControlTouched, None, false, true, None);
        row(AdditionalControlTouched, tool, true, true, tool);
    }

    for (const QString &tool : {Horizon, Keystoning}) {
        module = tool;
        row(SpecificCorrectionActivated, Warp, false, true, tool, Warp);
        row(SpecificCorrectionActivated, Crop, false, true, tool);
        row(SpecificCorrectionActivated, TiltShift, false, true, tool);
    }
    module = Warp;
    row(SpecificCorrectionActivated, Warp, true, true, Warp);
    module = Crop;
    row(CorrectionApplyed, None, true, true, None);
    row(CorrectionApplyed, Warp, true, true, Warp);
}

void TestCorrectionStateMachine::nextState()
{
    QFETCH(QString, module);
    QFETCH(UserAction, action);
    QFETCH(QString, current);
    QFETCH(bool, wasOn);
    QFETCH(bool, isOn);
    QFETCH(QString, nextCurrent);
    QFETCH(QString, applied);
    const CCorrectionStateMachine machine;
    for (const bool cropOn : {false, true}) {
        CCorrectionsState state = stateWith(cropOn ? QStringList{Crop} : QStringList(), current);
        state.moduleActivity[module] = wasOn;
        CCorrectionsState expected = state;
        expected.moduleActivity[module] = isOn;
        expected.currentCorrectionId = nextCurrent;
        expected.moduleApply = applied;
        QCOMPARE(machine.updateCurrentState(state, module, action), expected);
    }
}

void TestCorrectionStateMachine::resetSparesTheCrop()
{
    for (const UserAction action : {ResetAll, ResetAndCloseAllTools}) {
        QCOMPARE(
            CCorrectionStateMachine().updateCurrentState(stateWith(kModules, Warp), None, action),
            stateWith({Crop}, None));
    }
}

void TestCorrectionStateMachine::unknownActionClosesTheTool()
{
    const CCorrectionsState next = CCorrectionStateMachine().updateCurrentState(
        stateWith({Warp}, Warp), Warp, AdditionalControlTouched);
    QCOMPARE(next, CCorrectionsState());
}

TEST_CLASS(TestCorrectionStateMachine)
#include "tst_correctionstatemachine.moc"

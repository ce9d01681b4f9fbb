#include "bridge/sharednames.h"
#include "editor/correctionmodulehostinterface.h"
#include "editor/correctionstatemachine.h"
#include "support/testsuite.h"

#include <QTest>

using namespace CorrectionIds;
using namespace UserActions;

class TestCorrectionStateMachine : public QObject
{
    Q_OBJECT

private slots:
    void nextState_data();
    void nextState();
    void everyActionIsDecided();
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
    QTest::addColumn<QStringList>("active");
    QTest::addColumn<QString>("current");
    QTest::addColumn<QString>("module");
    QTest::addColumn<QString>("action");
    QTest::addColumn<QStringList>("nextActive");
    QTest::addColumn<QString>("nextCurrent");
    QTest::addColumn<QString>("applied");

    const auto row = [](const char *name, QStringList active, const QString &current,
                        const QString &module, const QString &action, QStringList nextActive,
                        const QString &nextCurrent, const QString &applied) {
        QTest::newRow(name) << active << current << module << action << nextActive << nextCurrent
                            << applied;
    };
    row("first tool", {}, None, Horizon, SpecificCorrectionActivated, {Horizon}, Horizon, None);
    row("tool takes over", {Keystoning}, Keystoning, Horizon, SpecificCorrectionActivated,
        {Keystoning, Horizon}, Horizon, Keystoning);
    row("perspective takes over from the warp", {Warp}, Warp, Keystoning,
        SpecificCorrectionActivated, {Warp, Keystoning}, Keystoning, Warp);
    row("tools that don't disturb each other", {Crop}, Crop, Horizon, SpecificCorrectionActivated,
        {Crop, Horizon}, Horizon, None);
    row("crop takes over", {Horizon}, Horizon, Crop, SpecificCorrectionActivated, {Horizon, Crop},
        Crop, Horizon);
    row("warp goes on", {Warp}, Warp, Warp, SpecificCorrectionActivated, {Warp}, Warp, None);
    row("off while open", {Crop}, Crop, Crop, ModuleDeactivate, {}, None, Crop);
    row("off while closed", {Crop, Warp}, Warp, Crop, ModuleDeactivate, {Warp}, Warp, None);
    row("applied", {Horizon}, Horizon, Horizon, CorrectionApplyed, {Horizon}, None, Horizon);
    row("slider, crop on", {Crop}, None, Distortion, AdditionalControlTouched, {Crop}, None, None);
    row("slider switches on", {}, None, Keystoning, AdditionalControlTouched, {Keystoning}, None,
        None);
    row("slider of the open tool", {Keystoning}, Keystoning, Keystoning, AdditionalControlTouched,
        {Keystoning}, Keystoning, None);
    row("all off but the crop", kModules, Warp, None, ResetAll, {Crop}, None, None);
    row("unknown action", {Warp}, Warp, Warp, AdditionalControlTouched, {}, None, None);
}

void TestCorrectionStateMachine::nextState()
{
    QFETCH(QStringList, active);
    QFETCH(QString, current);
    QFETCH(QString, module);
    QFETCH(QString, action);
    const CCorrectionsState next =
        CCorrectionStateMachine().updateCurrentState(stateWith(active, current), module, action);

    QFETCH(QStringList, nextActive);
    nextActive.sort();
    QCOMPARE(QStringList(next.moduleActivity.keys(true)), nextActive);
    QTEST(next.currentCorrectionId, "nextCurrent");
    QTEST(next.moduleApply, "applied");
}

// Whatever is open, the user can pick, leave and reset every module.
void TestCorrectionStateMachine::everyActionIsDecided()
{
    const CCorrectionStateMachine machine;
    const QStringList currents = kModules + QStringList{None};
    for (const QString &current : currents) {
        for (const QString &module : kModules) {
            for (const QString &action :
                 {ModuleActivate, ModuleDeactivate, ModuleReset, SpecificCorrectionActivated}) {
                const CCorrectionsState next =
                    machine.updateCurrentState(stateWith(kModules, current), module, action);
                QVERIFY2(!next.moduleActivity.isEmpty(), qPrintable(module + action + current));
            }
        }
    }
}

TEST_CLASS(TestCorrectionStateMachine)
#include "tst_correctionstatemachine.moc"

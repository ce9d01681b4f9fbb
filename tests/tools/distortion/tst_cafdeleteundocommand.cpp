#include "calibration/modulefiles.h"
#include "editor/undocontroller.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"
#include "tools/distortion/cafdeleteundocommand.h"
#include "utils/storagelocation.h"

#include <QTest>

using JUV_NAMESPACE::CStorageLocation;

class TestCafDeleteUndoCommand : public QObject
{
    Q_OBJECT

private slots:
    void deletedModulesComeBack();
};

void TestCafDeleteUndoCommand::deletedModulesComeBack()
{
    FakeProcessEngine engine;
    CUndoController &undo = CUndoController::instance();
    undo.setProcessEngine(&engine);
    undo.registerObject(&engine);
    undo.resetUndoStack();
    undo.createUndoCommand(); // the state that the history begins with

    const QTemporaryDir modules;
    CStorageLocation::setCafModulesPath(modules.path());
    const auto remove = [&undo](const QString &name) {
        undo.pushUndoCommand(new CCafDeleteUndoCommand("Caf module was deleted", name));
    };
    const QStringList names{"lens", "other"};
    for (const QString &name : names) {
        QFile module(modules.filePath(name + ".caf"));
        QVERIFY(module.open(QIODevice::WriteOnly));
        module.write(name.toLatin1());
        module.close();
        remove(name);
        QVERIFY(!module.exists());
    }
    undo.undo();
    undo.undo();
    for (const QString &name : names) {
        QFile module(modules.filePath(name + ".caf"));
        QVERIFY(module.open(QIODevice::ReadOnly));
        QCOMPARE(module.readAll(), name);
    }
    undo.redo();
    QVERIFY(!QFile::exists(modules.filePath("lens.caf")));

    remove("../lens");
    QCOMPARE(undo.stack()->count(), 2); // dropped, as nothing changed

    QFile measured(ModuleFiles::path(ModuleFiles::kMeasuredPrefix + "lens"));
    QVERIFY(measured.open(QIODevice::WriteOnly));
    remove(ModuleFiles::kMeasuredPrefix + "lens");
    QVERIFY(measured.exists());
    undo.resetUndoStack();
    undo.unregisterObject(&engine);
    undo.setProcessEngine(nullptr);
}

TEST_CLASS(TestCafDeleteUndoCommand)
#include "tst_cafdeleteundocommand.moc"

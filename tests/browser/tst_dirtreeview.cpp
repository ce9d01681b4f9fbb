#include "browser/folders/customfilesystemmodel.h"
#include "browser/views/dirtreeview.h"
#include "support/testsuite.h"

#include <QDir>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

class TestDirTreeView : public QObject
{
    Q_OBJECT

private slots:
    void deletedFolderLeavesTheOneAbove();
};

void TestDirTreeView::deletedFolderLeavesTheOneAbove()
{
    const QTemporaryDir folder;
    const QString parent = folder.filePath("2020") + '/';
    for (const char *name : {"a", "b/deep", "c"})
        QVERIFY(QDir().mkpath(parent + name));
    DirTreeView view;
    view.expandToFolder(parent + "b/deep");
    QTRY_COMPARE(view.currentIndex().parent().siblingAtRow(2).data().toString(), "c");

    QSignalSpy navigated(&view, &DirTreeView::navigationRequested);
    QVERIFY(QDir(parent + "b").removeRecursively());
    QTRY_COMPARE(view.currentIndex().data(CustomFileSystemModel::PathRole).toString(), parent);
    QCOMPARE(navigated.last().first().toString(), parent);
}

TEST_CLASS(TestDirTreeView)
#include "tst_dirtreeview.moc"

#include "browser/folders/customfilesystemmodel.h"
#include "browser/views/dirtreeview.h"
#include "kit/accessibility.h"
#include "support/testsuite.h"

#include <QAccessible>
#include <QContextMenuEvent>
#include <QDir>
#include <QLineEdit>
#include <QMenu>
#include <QShortcut>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QWindow>

class TestDirTreeView : public QObject
{
    Q_OBJECT

private slots:
    void deletedFolderLeavesTheOneAbove();
    void disksComeAndGo();
    void keysStayInTheTree();
    void menuCreatesAndRenamesFolders();
    void screenReadersGetPresentRows();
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
    // Whoever hears of it may open folders, for which the tree has to be whole.
    const QSignalSpy removed(view.model(), &QAbstractItemModel::rowsRemoved);
    bool isWhole = false;
    connect(&view, &DirTreeView::navigationRequested, &view, [&] { isWhole = !removed.isEmpty(); });
    QVERIFY(QDir(parent + "b").removeRecursively());
    QTRY_COMPARE(view.currentIndex().data(CustomFileSystemModel::PathRole).toString(), parent);
    QTRY_VERIFY(navigated.contains(QVariantList{parent}));
    QVERIFY(isWhole);
}

void TestDirTreeView::disksComeAndGo()
{
    const QTemporaryDir folder;
    const QString photos = folder.filePath("disk/photos") + '/';
    QVERIFY(QDir().mkpath(photos));
    DirTreeView view;
    auto *const model = view.findChild<CustomFileSystemModel *>();
    view.expandToFolder(photos);
    QSignalSpy navigated(&view, &DirTreeView::navigationRequested);
    const QSignalSpy lost(&view, &DirTreeView::volumeWasLost);

    model->updateVolumes({"/", folder.filePath("disk")});
    QTRY_VERIFY(!view.currentIndex().parent().parent().isValid());
    QCOMPARE(view.currentIndex().data(CustomFileSystemModel::PathRole).toString(), photos);
    QCOMPARE(navigated, QList<QVariantList>{{photos}});

    view.setCurrentIndex(view.currentIndex().parent());
    navigated.clear();
    model->updateVolumes({"/"});
    QTRY_COMPARE(lost, QList<QVariantList>{{"/"}}); // where the user didn't go
    QVERIFY(navigated.isEmpty());
}

/// The window has shortcuts for them.
void TestDirTreeView::keysStayInTheTree()
{
    const QTemporaryDir folder;
    QVERIFY(QDir().mkpath(folder.filePath("old")));
    QWidget window;
    auto *const view = new DirTreeView(&window);
    const QShortcut apply(Qt::Key_Return, &window);
    const QSignalSpy applied(&apply, &QShortcut::activated);
    const QShortcut remove(Qt::Key_Delete, &window);
    const QSignalSpy removed(&remove, &QShortcut::activated);
    window.show();
    QVERIFY(QTest::qWaitForWindowActive(&window));
    view->expandToFolder(folder.filePath("old"));
    QTRY_VERIFY(view->currentIndex().flags().testFlag(Qt::ItemIsEditable));
    view->setFocus();
    QTest::keyClick(window.windowHandle(), Qt::Key_Delete);
    QVERIFY(removed.isEmpty());
    view->edit(view->currentIndex());
    auto *const editor = view->findChild<QLineEdit *>();
    QVERIFY(editor);
    editor->setText("new");
    editor->setFocus();
    QTest::keyClick(window.windowHandle(), Qt::Key_Return);
    QVERIFY(applied.isEmpty());
    QTRY_VERIFY(QFileInfo(folder.filePath("new")).isDir());
}

void TestDirTreeView::menuCreatesAndRenamesFolders()
{
    const QTemporaryDir folder;
    QVERIFY(QDir().mkpath(folder.filePath("old")));
    DirTreeView view;
    view.show();
    view.expandToFolder(folder.filePath("old"));
    const auto current = [&] {
        return QDir(view.currentIndex().data(CustomFileSystemModel::PathRole).toString());
    };
    QTRY_COMPARE(current(), QDir(folder.filePath("old")));
    const auto choose = [&](int entry) {
        QTimer::singleShot(0, &view, [&view, entry] {
            auto *menu = view.findChild<QMenu *>();
            menu->actions().at(entry)->trigger();
            menu->close();
        });
        QContextMenuEvent event(QContextMenuEvent::Mouse, {}, {});
        QCoreApplication::sendEvent(view.viewport(), &event);
    };
    choose(1);
    QCOMPARE(current(), QDir(folder.filePath("old/New folder")));
    QVERIFY(current().exists());
    choose(2);
    QVERIFY(view.findChild<QLineEdit *>());
}

/// Also of a tree that is hidden. What readers keep of old rows would damage the model.
void TestDirTreeView::screenReadersGetPresentRows()
{
    JUV_NAMESPACE::setUpAccessibility();
    const QTemporaryDir folder;
    for (const char *name : {"row b", "row c", "row d"})
        QVERIFY(QDir().mkpath(folder.filePath(name)));
    DirTreeView view;
    view.expandToFolder(folder.filePath("row b"));
    const auto rows = [&view] {
        QAccessibleInterface *const tree = QAccessible::queryAccessibleInterface(&view);
        // Qt tells of new rows, too, when there are readers.
        QAccessibleTableModelChangeEvent change(&view,
                                                QAccessibleTableModelChangeEvent::ModelReset);
        tree->tableInterface()->modelChange(&change);
        QStringList names;
        for (int i = 0; i < tree->childCount(); ++i)
            names << tree->child(i)->text(QAccessible::Name);
        return names.filter("row ");
    };
    QTRY_COMPARE(rows(), QStringList({"row b", "row c", "row d"}));
    QVERIFY(QDir().mkdir(folder.filePath("row a")));
    QTRY_COMPARE(rows(), QStringList({"row a", "row b", "row c", "row d"}));
    // Queued, as their questions are
    QList<qsizetype> counts;
    connect(
        view.model(), &QAbstractItemModel::rowsRemoved, &view, [&] { counts << rows().size(); },
        Qt::QueuedConnection);
    for (const char *name : {"row c", "row d"})
        QVERIFY(QDir().rmdir(folder.filePath(name)));
    QTRY_COMPARE(rows(), QStringList({"row a", "row b"}));
    QTRY_VERIFY(!counts.isEmpty());
    QVERIFY(!counts.contains(0));
    QVERIFY(QDir().mkdir(folder.filePath("row 1")));
    QTRY_COMPARE(rows(), QStringList({"row 1", "row a", "row b"}));
}

TEST_CLASS(TestDirTreeView)
#include "tst_dirtreeview.moc"

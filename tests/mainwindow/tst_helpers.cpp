#include "browser/files/filedatamodel.h"
#include "mainwindow/filesnavigator.h"
#include "mainwindow/screenparams.h"
#include "mainwindow/toptoolbar.h"
#include "mainwindow/uilocker.h"
#include "support/testsuite.h"

#include <QAction>
#include <QFileInfo>
#include <QLineEdit>
#include <QSignalSpy>
#include <QStandardItemModel>
#include <QTest>

namespace {

void setFiles(QStandardItemModel &model, const QStringList &paths)
{
    model.clear();
    for (const QString &path : paths) {
        auto *item = new QStandardItem;
        item->setData(path, CFileDataModel::SourcePathRole);
        item->setData(path, CFileDataModel::BuddyOrSourcePathRole);
        model.appendRow(item);
    }
}

struct CountingModel : QStandardItemModel
{
    QVariant data(const QModelIndex &index, int role) const override
    {
        ++reads;
        return QStandardItemModel::data(index, role);
    }
    mutable int reads = 0;
};

} // namespace

class TestMainWindowHelpers : public QObject
{
    Q_OBJECT

private slots:
    void neighbours_data();
    void neighbours();
    void rowsAreReadOnce();
    void removedPictureKeepsItsNeighbours();
    void damagedPicturesArePassedOver();
    void toolTips_data();
    void toolTips();
    void likestScreenIsFound();
    void windowsFitTheScreen();
    void shortWaitsDisableNothing();
    void waitsDontInterruptTyping();
};

void TestMainWindowHelpers::neighbours_data()
{
    QTest::addColumn<QStringList>("files");
    QTest::addColumn<QString>("open");
    QTest::addColumn<QString>("text");
    const QStringList files{"/p/a.jpg", "/p/notes.txt", "/p/b.jpg", "/p/c.tif"};
    QTest::newRow("first") << files << "/p/a.jpg"
                           << "1/4 /p/c.tif /p/b.jpg";
    QTest::newRow("last") << files << "/p/c.tif"
                          << "4/4 /p/b.jpg /p/a.jpg";
    QTest::newRow("elsewhere") << files << "/q/a.jpg"
                               << "1/4 /p/c.tif /p/b.jpg";
    QTest::newRow("other letter case") << files << "/p/C.tif"
                                       << "1/4 /p/c.tif /p/b.jpg";
    QTest::newRow("alone") << QStringList{"/p/a.jpg", "/p/notes.txt"} << "/p/a.jpg"
                           << "1/2  ";
    QTest::newRow("empty list") << QStringList() << "/p/a.jpg"
                                << "0/0  ";
}

void TestMainWindowHelpers::neighbours()
{
    QFETCH(QStringList, files);
    QFETCH(QString, open);
    QStandardItemModel model;
    CMainWindowFilesNavigator navigator(model, nullptr);
    navigator.setCurrentFile(open);
    setFiles(model, files);
    QTEST(navigator.counterText() + ' ' + navigator.previousFile() + ' ' + navigator.nextFile(),
          "text");
}

// Otherwise a folder of 20,000 pictures would stop the window for a minute.
void TestMainWindowHelpers::rowsAreReadOnce()
{
    constexpr int kFiles = 1000;
    CountingModel model;
    CMainWindowFilesNavigator navigator(model, nullptr);
    navigator.setCurrentFile("/p/500.jpg");
    for (int i = 0; i < kFiles; ++i) {
        auto *item = new QStandardItem;
        item->setData(QString("/p/%1.jpg").arg(i), CFileDataModel::SourcePathRole);
        model.insertRow(0, item);
        navigator.counterText();
    }
    QCOMPARE(navigator.counterText(), "500/1000");
    QCOMPARE(navigator.nextFile(), "/p/499.jpg");
    QVERIFY2(model.reads < 20 * kFiles, qPrintable(QString::number(model.reads)));
}

void TestMainWindowHelpers::removedPictureKeepsItsNeighbours()
{
    QStandardItemModel model;
    setFiles(model, {"/p/a.jpg", "/p/b.jpg", "/p/c.jpg", "/p/d.jpg"});
    CMainWindowFilesNavigator navigator(model, nullptr);
    navigator.setCurrentFile("/p/b.jpg");
    model.removeRow(1);
    QCOMPARE(navigator.previousFile(), "/p/a.jpg");
    QCOMPARE(navigator.nextFile(), "/p/c.jpg");
    model.removeRow(1); // now that one, too
    QCOMPARE(navigator.previousFile(), "/p/a.jpg");
    QCOMPARE(navigator.nextFile(), "/p/d.jpg");
    QCOMPARE(navigator.counterText(), "2/2");
    model.removeRows(0, 2);
    setFiles(model, {"/p/e.jpg"}); // as when all are exported anew
    QCOMPARE(navigator.nextFile(), "/p/e.jpg");
}

void TestMainWindowHelpers::damagedPicturesArePassedOver()
{
    QStandardItemModel model;
    setFiles(model, {"/p/a.jpg", "/p/b.jpg", "/p/c.jpg", "/p/d.jpg"});
    CMainWindowFilesNavigator navigator(model, nullptr);
    for (const QString next : {"/p/b.jpg", "/p/c.jpg", "/p/d.jpg"}) {
        navigator.setCurrentFile("/p/a.jpg"); // to which the user returns
        QCOMPARE(navigator.nextFile(), next);
        navigator.setCurrentFile(next); // while it loads
        navigator.passOver(next);
    }
    navigator.setCurrentFile("/p/a.jpg");
    QCOMPARE(navigator.previousFile(), QString());
    emit model.dataChanged(model.index(3, 0), model.index(3, 0)); // as when it was still copied
    QCOMPARE(navigator.previousFile(), "/p/d.jpg");
}

void TestMainWindowHelpers::toolTips_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("shortcut");
    QTest::addColumn<QString>("mask");
    QTest::addColumn<QString>("tip");
    QTest::newRow("plain") << " &Open "
                           << "Ctrl+O"
                           << ""
                           << "Open (Ctrl+O)";
    QTest::newRow("mask") << "Next"
                          << "Right"
                          << "press %1"
                          << "Next (press Right)";
    QTest::newRow("no shortcut") << "Fit"
                                 << ""
                                 << "%1"
                                 << "Fit";
    QTest::newRow("no text") << " "
                             << "Ctrl+O"
                             << ""
                             << "";
    QTest::newRow("marks") << "Save && &close &"
                           << ""
                           << ""
                           << "Save & close &";
}

void TestMainWindowHelpers::toolTips()
{
    QFETCH(QString, text);
    QFETCH(QString, shortcut);
    QFETCH(QString, mask);
    QTEST(toolTipWithShortcut(text, QKeySequence(shortcut), mask), "tip");
}

void TestMainWindowHelpers::likestScreenIsFound()
{
    const QSize small(1280, 800);
    const QSize large(2560, 1440);
    const QList<ScreenParams> screens{{"A", small, {{0, 0}, small}},
                                      {"B", large, {{1280, 0}, large}},
                                      {"C", large, {{3840, 0}, large}}};
    const auto find = [&](const ScreenParams &stored) {
        return ScreenParams::fromVariantMap(stored.toVariantMap()).findAmong(screens);
    };
    QCOMPARE(find({}), 0);
    QCOMPARE(find({"C", small, {}}), 2);
    QCOMPARE(find({"gone", large, {}}), 1);
    QCOMPARE(find({"gone", large, {{3840, 0}, large}}), 2);
}

void TestMainWindowHelpers::windowsFitTheScreen()
{
    const QRect screen(0, 30, 1280, 770);
    const auto fitted = [&](const QRect &window) {
        return ScreenParams::fittedInto(screen, window);
    };
    QCOMPARE(fitted({100, 100, 1000, 700}), QRect(100, 100, 1000, 700));
    QCOMPARE(fitted({1500, 300, 1000, 700}), QRect(280, 100, 1000, 700));
    QCOMPARE(fitted({-400, 0, 2000, 1000}), screen);
}

void TestMainWindowHelpers::shortWaitsDisableNothing()
{
    CMainWindowUiLocker locker(nullptr);
    const QSignalSpy changes(&locker, &CMainWindowUiLocker::blockingChanged);
    locker.block();
    locker.unblock();
    locker.unblock(); // one too many
    locker.block(false);
    locker.block();
    QVERIFY(locker.isBlocking());
    locker.unblock();
    QVERIFY(locker.isBlocking());
    locker.unblock();
    QTRY_VERIFY(!locker.isBlocking());
    QCOMPARE(changes, (QList<QVariantList>{{true}, {false}}));
}

void TestMainWindowHelpers::waitsDontInterruptTyping()
{
    QLineEdit field;
    field.show();
    field.activateWindow();
    QTRY_VERIFY(field.hasFocus());
    CMainWindowUiLocker locker(nullptr);
    const QSignalSpy changes(&locker, &CMainWindowUiLocker::blockingChanged);
    locker.block();
    QTest::qWait(1200);
    QVERIFY(changes.isEmpty());
    field.clearFocus();
    QTRY_VERIFY(locker.isBlocking());
}

TEST_CLASS(TestMainWindowHelpers)
#include "tst_helpers.moc"

#include "browser/files/filedatamodel.h"
#include "browser/files/filedatamodelproxy.h"
#include "browser/views/thumbnailsview.h"
#include "kit/modaldialog.h"
#include "support/testsuite.h"

#include <QAbstractButton>
#include <QContextMenuEvent>
#include <QDir>
#include <QLineEdit>
#include <QMenu>
#include <QProcess>
#include <QRandomGenerator>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QWheelEvent>

#include <algorithm>

/// The whole browser, from the files on disk to what the user sees and does.
class TestThumbnailsView : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup() { m_view.reset(); }

    void followsTheDisk_data();
    void followsTheDisk();
    void reportsEveryRenaming();
    void followsItsFolder();
    void overwrittenPicture();
    void randomChanges_data();
    void randomChanges();
    void foldersInQuickSuccession();
    void anotherPictureComesFirst();
    void listOfFiles();
    void allInSightAreShown();

    void opening();
    void renaming();
    void doubleClickAfterRenaming();
    void anotherFolderWhileRenaming();
    void renamingOneAfterTheOther();
    void deletingByTheMenu();
    void fileGoesWhileItsNewNameIsRefused();
    void lookingAtANameKeepsIt_data();
    void lookingAtANameKeepsIt();
    void selectsAFileWhenItComes();
    void cursor();
    void columns();
    void fingersZoomByNotches();
    void narrowerViewHidesNothing();
    void firstRowsStayInSight();

private:
    QString path(const QString &name) const { return m_root->filePath(name); }
    bool run(const QString &command) const;
    QModelIndex find(const QString &file) const;
    QStringList names() const;
    /// Of the middle of a thumbnail; invalid until there is one.
    QColor colour(const QString &file) const;

    std::unique_ptr<QTemporaryDir> m_root;
    std::unique_ptr<CThumbnailsView> m_view;
};

namespace {

constexpr int kPatience = 60000; // milliseconds, on a busy machine

void writePicture(const QString &path, QColor colour, QSize size = {320, 240})
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(colour);
    QVERIFY(image.save(path));
}

bool isNear(QColor a, QColor b)
{
    return a.isValid() && std::abs(a.red() - b.red()) < 40 &&
           std::abs(a.green() - b.green()) < 40 && std::abs(a.blue() - b.blue()) < 40;
}

} // namespace

bool TestThumbnailsView::run(const QString &command) const
{
    QProcess shell;
    shell.setWorkingDirectory(m_root->path());
    shell.start("sh", {"-c", command});
    return shell.waitForFinished(-1) && shell.exitCode() == 0;
}

QModelIndex TestThumbnailsView::find(const QString &file) const
{
    return m_view->model()
        ->match(m_view->model()->index(0, 0), CFileDataModel::SourcePathRole, path(file), 1,
                Qt::MatchExactly | Qt::MatchCaseSensitive)
        .value(0);
}

QStringList TestThumbnailsView::names() const
{
    QStringList names;
    for (int row = 0; row < m_view->model()->rowCount(); ++row)
        names += m_view->model()->index(row, 0).data(Qt::ToolTipRole).toString();
    return names;
}

QColor TestThumbnailsView::colour(const QString &file) const
{
    const QImage image = find(file).data(Qt::DecorationRole).value<QPixmap>().toImage();
    return image.isNull() ? QColor() : image.pixelColor(image.rect().center());
}

void TestThumbnailsView::init()
{
    m_root = std::make_unique<QTemporaryDir>();
    QVERIFY(run("mkdir p p-old"));
    writePicture(path("p/a.jpg"), Qt::red);
    writePicture(path("p/A.jpg"), Qt::blue);
    writePicture(path("p/b.jpg"), Qt::green);

    m_view = std::make_unique<CThumbnailsView>();
    auto *const sorted = new CImageBrowserSortModel(m_view.get());
    m_view->setModel(sorted);
    sorted->setSortOrder(CImageBrowserSortModel::SortAlphabetical |
                         CImageBrowserSortModel::SortAscending);
    sorted->sort(0);
    m_view->resize(400, 300);
    m_view->setVignetteSize(2);
    m_view->show();
    m_view->showFolder(path("p"));
    QTRY_COMPARE_WITH_TIMEOUT(m_view->model()->rowCount(), 3, kPatience);
}

void TestThumbnailsView::followsTheDisk_data()
{
    QTest::addColumn<QString>("command");
    QTest::addColumn<QStringList>("names");

    QTest::newRow("added") << "cp p/a.jpg p/c.jpg"
                           << QStringList{"A.jpg", "a.jpg", "b.jpg", "c.jpg"};
    QTest::newRow("removed") << "rm p/a.jpg" << QStringList{"A.jpg", "b.jpg"};
    QTest::newRow("renamed") << "mv p/a.jpg p/z.jpg" << QStringList{"A.jpg", "b.jpg", "z.jpg"};
    QTest::newRow("renamed by its case")
        << "mv p/b.jpg p/B.jpg" << QStringList{"A.jpg", "B.jpg", "a.jpg"};
    QTest::newRow("no picture any more") << "mv p/a.jpg p/a.txt" << QStringList{"A.jpg", "b.jpg"};
    QTest::newRow("removed, and its folder renamed")
        << "rm p/a.jpg; mv p q" << QStringList{"A.jpg", "b.jpg"};
    QTest::newRow("renamed, and its folder before and after")
        << "mv p q; mv q/a.jpg q/z.jpg; mv q r" << QStringList{"A.jpg", "b.jpg", "z.jpg"};
    QTest::newRow("folder gone") << "rm -r p" << QStringList();
}

void TestThumbnailsView::followsTheDisk()
{
    QFETCH(QString, command);
    QFETCH(QStringList, names);
    const auto sortedNames = [this] {
        QStringList sorted = this->names();
        sorted.sort();
        return sorted;
    };
    QVERIFY(run(command));
    QTRY_COMPARE_WITH_TIMEOUT(sortedNames(), names, kPatience);
}

/// Otherwise the opened picture keeps a name that isn't its own.
void TestThumbnailsView::reportsEveryRenaming()
{
    QString name = "a.jpg";
    connect(m_view.get(), &CThumbnailsView::fileWasRenamed, this,
            [&](const QFileInfo &from, const QFileInfo &to) {
                if (from.fileName() == name)
                    name = to.fileName();
            });
    QVERIFY(run("mv p/a.jpg p/c.jpg"));
    QTest::qWait(300); // so that the file is found missing before the next name is reported
    QVERIFY(run("mv p/c.jpg p/d.jpg"));
    QTRY_COMPARE_WITH_TIMEOUT(name, "d.jpg", kPatience);
    QVERIFY(run("mv p/d.jpg p/b.jpg")); // where another one is
    QTRY_COMPARE_WITH_TIMEOUT(name, "b.jpg", kPatience);
}

void TestThumbnailsView::followsItsFolder()
{
    QSignalSpy renamed(m_view.get(), &CThumbnailsView::folderWasRenamed);
    QVERIFY(run("rmdir p-old; mv p q"));
    QTRY_COMPARE_WITH_TIMEOUT(renamed.size(), 1, kPatience);
    QCOMPARE(renamed[0][1].value<QFileInfo>().filePath(), path("q"));
    QVERIFY(find("q/a.jpg").isValid());
    QVERIFY(run("rm q/a.jpg"));
    QTRY_VERIFY_WITH_TIMEOUT(!find("q/a.jpg").isValid(), kPatience);
    QCOMPARE(m_view->model()->rowCount(), 2);
}

void TestThumbnailsView::overwrittenPicture()
{
    QTRY_VERIFY_WITH_TIMEOUT(isNear(colour("p/a.jpg"), Qt::red), kPatience);
    QTRY_VERIFY_WITH_TIMEOUT(isNear(colour("p/A.jpg"), Qt::blue), kPatience);
    writePicture(path("new.jpg"), Qt::yellow);
    QVERIFY(run("mv new.jpg p/.a.jpg.tmp; mv p/.a.jpg.tmp p/a.jpg"));
    QTRY_VERIFY_WITH_TIMEOUT(isNear(colour("p/a.jpg"), Qt::yellow), kPatience);
    QCOMPARE(m_view->model()->rowCount(), 3);
}

void TestThumbnailsView::randomChanges_data()
{
    QTest::addColumn<QString>("folder");
    QTest::newRow("folder") << "p";
    QTest::newRow("link to a folder that another view shows") << "link";
}

/// Whatever happens, and in whatever order: in the end the view shows what is on the disk.
void TestThumbnailsView::randomChanges()
{
    QFETCH(QString, folder);
    QVERIFY(run("ln -s p link; mkdir stock; rm p/*"));
    QMap<qint64, QColor> colours; // of the pictures in stock, by their sizes
    for (int i = 1; i <= 5; ++i) {
        const QString picture = path(QString("stock/%1.jpg").arg(i));
        const QColor colour = QColor::fromHsv(i * 70, 255, 255);
        writePicture(picture, colour, {100 * i, 200});
        colours.insert(QFileInfo(picture).size(), colour);
    }
    QCOMPARE(colours.size(), 5);
    CThumbnailsView other;
    other.showFolder(path("p"));
    m_view->showFolder(path(folder));

    QRandomGenerator random(qEnvironmentVariableIntValue("JUV_SEED")); // others to try by hand
    const auto anyOf = [&](const QStringList &names) {
        return names[random.bounded(names.size())];
    };
    const auto change = [&] {
        const QString a = anyOf({"a.jpg", "b.jpg", "c.jpg", "d.jpg", "e.jpg"});
        const QString b = anyOf({"a.jpg", "b.jpg", "c.jpg", "f.jpg", "g.jpg", "h.txt"});
        const QString picture = anyOf({"1.jpg", "2.jpg", "3.jpg", "4.jpg", "5.jpg"});
        const QString command = anyOf({
            "cp --remove-destination $S $A", // and not what a link leads to
            "cp $S p/.tmp; mv p/.tmp $A",
            "mv $A $B",
            "mv $A p/swap; mv $B $A; mv p/swap $B",
            "mv $A p/1.jpg; mv $B p/2.jpg; mv p/1.jpg $B; mv p/2.jpg $A",
            "rm $A",
            "rm $A $B; cp $S p/.new; mv p/.new $B",
            "ln -sf $PWD/$S $A",
        });
        run(QString("A=p/%1 B=p/%2 S=stock/%3;").arg(a, b, picture) + command);
    };
    const auto onDisk = [&] {
        QMap<QString, qlonglong> files;
        for (const QFileInfo &file : QDir(path("p")).entryInfoList({"*.jpg"}, QDir::Files))
            files.insert(file.fileName(), file.size());
        return files;
    };
    const auto shown = [&] {
        QMap<QString, qlonglong> files;
        for (int row = 0; row < m_view->model()->rowCount(); ++row) {
            const QModelIndex index = m_view->model()->index(row, 0);
            files.insert(index.data(Qt::ToolTipRole).toString(),
                         index.data(CFileDataModel::FileSizesRole).value<QList<qlonglong>>()[0]);
        }
        return files;
    };
    for (int round = 0; round < 3; ++round) {
        for (int i = random.bounded(30); i >= 0; --i) {
            change();
            if (random.bounded(4) == 0)
                QTest::qWait(random.bounded(400));
        }
        QTRY_COMPARE_WITH_TIMEOUT(shown(), onDisk(), kPatience);
        QTest::qWait(random.bounded(1000));
        QTRY_COMPARE_WITH_TIMEOUT(shown(), onDisk(), kPatience);
        for (const auto &[name, size] : onDisk().asKeyValueRange())
            QTRY_VERIFY_WITH_TIMEOUT(isNear(colour(folder + '/' + name), colours[size]), kPatience);
    }
}

void TestThumbnailsView::foldersInQuickSuccession()
{
    constexpr int kFolders = 3;
    constexpr int kPictures = 100;
    const auto colourOf = [](int folder) { return QColor::fromHsv(folder * 120, 255, 255); };
    for (int folder = 0; folder < kFolders; ++folder) {
        QVERIFY(run(QString("mkdir %1").arg(folder)));
        writePicture(path("one.jpg"), colourOf(folder));
        QVERIFY(run(QString("for i in $(seq %2); do cp one.jpg %1/$i.jpg; done")
                        .arg(QString::number(folder), QString::number(kPictures))));
    }
    for (int i = 0; i < 20; ++i) {
        m_view->showFolder(path(QString::number(i % kFolders)));
        QTest::qWait(i);
    }
    const int last = 19 % kFolders;
    QTRY_COMPARE_WITH_TIMEOUT(m_view->model()->rowCount(), kPictures, kPatience);
    for (const char *name : {"%1/1.jpg", "%1/50.jpg", "%1/99.jpg"}) {
        const QString file = QString(name).arg(last);
        QTRY_VERIFY_WITH_TIMEOUT(colour(file).isValid(), kPatience);
        QVERIFY(isNear(colour(file), colourOf(last)));
    }
}

void TestThumbnailsView::anotherPictureComesFirst()
{
    m_view->clear();
    m_view->pauseReading(true);
    m_view->syncFiles({path("p/a.jpg")});
    QTest::qWait(300);
    QCOMPARE(m_view->model()->rowCount(), 0);
    m_view->pauseReading(false);
    QTRY_COMPARE_WITH_TIMEOUT(m_view->model()->rowCount(), 1, kPatience);

    m_view->pauseReading(true); // while it hangs, the user turns to another folder
    m_view->showFolder(path("p"));
    QTRY_VERIFY_WITH_TIMEOUT(isNear(colour("p/A.jpg"), Qt::blue), kPatience);
}

void TestThumbnailsView::listOfFiles()
{
    writePicture(path("p-old/c.jpg"), Qt::red);
    m_view->syncFiles({path("p/b.jpg")});
    m_view->syncFiles({path("p/a.jpg"), path("p-old/c.jpg")}); // while the first may be scanned
    QTRY_COMPARE_WITH_TIMEOUT(names(), QStringList({"a.jpg", "c.jpg"}), kPatience);
    m_view->setFileEventReactions(CThumbnailsView::RemoveMissingFiles |
                                  CThumbnailsView::FollowRenamedFiles);
    QVERIFY(run("cp p/b.jpg p-old/new.jpg; mv p-old/c.jpg p-old/d.jpg"));
    QTRY_COMPARE_WITH_TIMEOUT(names(), QStringList({"a.jpg", "d.jpg"}), kPatience);
    m_view->syncFiles({});
    QTRY_COMPARE_WITH_TIMEOUT(m_view->model()->rowCount(), 0, kPatience);
}

void TestThumbnailsView::allInSightAreShown()
{
    constexpr int kPictures = 110; // more than are usually kept in memory
    writePicture(path("p-old/1.jpg"), Qt::red, {700, 700});
    QVERIFY(
        run(QString("cd p-old; for i in $(seq 2 %1); do cp 1.jpg $i.jpg; done").arg(kPictures)));
    m_view->resize(400, 600);
    m_view->setVignetteSize(10);
    m_view->showFolder(path("p-old"));
    const auto countShown = [this] {
        int count = 0;
        for (int row = 0; row < m_view->model()->rowCount(); ++row) {
            const QModelIndex index = m_view->model()->index(row, 0);
            const QVariant state = index.data(CFileDataModel::ThumbnailStateRole);
            count += state.toInt() == int(ThumbnailState::HiResLoaded);
        }
        return count;
    };
    QTRY_COMPARE_WITH_TIMEOUT(countShown(), kPictures, kPatience);
}

void TestThumbnailsView::opening()
{
    QSignalSpy opened(m_view.get(), &CThumbnailsView::requestToOpenFile);
    const QRect cell = m_view->visualRect(find("p/b.jpg"));
    QTest::mouseClick(m_view->viewport(), Qt::LeftButton, {}, cell.center());
    QTest::keyClick(m_view.get(), Qt::Key_Return);
    QTest::mouseDClick(m_view->viewport(), Qt::LeftButton, {}, cell.center());
    QCOMPARE(opened.size(), 2);
    QCOMPARE(opened[0][0], path("p/b.jpg"));
    QTest::mouseClick(m_view->viewport(), Qt::LeftButton, {},
                      m_view->viewport()->rect().bottomRight());
    QVERIFY(m_view->selectionModel()->selectedIndexes().isEmpty());

    const QPoint first = m_view->visualRect(m_view->model()->index(0, 0)).center();
    QTest::mouseClick(m_view->viewport(), Qt::LeftButton, {}, first);
    QVERIFY(run("rm p/a.jpg p/A.jpg"));
    QTRY_COMPARE_WITH_TIMEOUT(names(), QStringList("b.jpg"), kPatience); // moves up
    QTest::mouseDClick(m_view->viewport(), Qt::LeftButton, {}, first);
    QCOMPARE(opened.size(), 2);
}

void TestThumbnailsView::renaming()
{
    const QRect cell = m_view->visualRect(find("p/b.jpg"));
    const QPoint caption(cell.center().x(), cell.bottom() - 5);
    QTest::mouseClick(m_view->viewport(), Qt::LeftButton, {}, caption);
    QTest::mouseDClick(m_view->viewport(), Qt::LeftButton, {}, caption);
    auto *const editor = m_view->findChild<QLineEdit *>("ThumbnailsViewEditor");
    QVERIFY(editor);
    QCOMPARE(editor->text(), "b");
    editor->selectAll();
    QTest::keyClicks(editor, "../new:name");
    // As when the thumbnail comes while the user types.
    const QModelIndex index = find("p/b.jpg");
    emit m_view->model()->dataChanged(index, index, {Qt::DecorationRole});
    QTest::keyClick(editor, Qt::Key_Return);
    QTRY_VERIFY_WITH_TIMEOUT(QFile::exists(path("p/..new:name.jpg")), kPatience);
}

/// The renamed picture leaves its place, and the others move up.
void TestThumbnailsView::doubleClickAfterRenaming()
{
    m_view->activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(m_view.get()));
    m_view->edit(m_view->model()->index(0, 0));
    QTest::keyClicks(m_view->findChild<QLineEdit *>("ThumbnailsViewEditor"), "z");
    const QPersistentModelIndex clicked = m_view->model()->index(1, 0);
    const QPoint place = m_view->visualRect(clicked).center();
    QSignalSpy opened(m_view.get(), &CThumbnailsView::requestToOpenFile);
    QTest::mouseClick(m_view->viewport(), Qt::LeftButton, {}, place);
    QTest::mouseDClick(m_view->viewport(), Qt::LeftButton, {}, place);
    QVERIFY(find("p/z.jpg").isValid());
    QCOMPARE(opened.value(0).value(0), clicked.data(CFileDataModel::SourcePathRole));
    QTRY_COMPARE_WITH_TIMEOUT(clicked.row(), 0, kPatience);
}

void TestThumbnailsView::anotherFolderWhileRenaming()
{
    m_view->setCurrentIndex(find("p/b.jpg"));
    m_view->edit(m_view->currentIndex());
    QTest::keyClicks(m_view->findChild<QLineEdit *>("ThumbnailsViewEditor"), "z");
    m_view->showFolder(path("p-old"));
    QVERIFY(QFile::exists(path("p/z.jpg")));
}

void TestThumbnailsView::renamingOneAfterTheOther()
{
    const QPersistentModelIndex next = m_view->model()->index(1, 0);
    m_view->setCurrentIndex(m_view->model()->index(0, 0));
    m_view->edit(m_view->currentIndex());
    auto *const editor = m_view->findChild<QLineEdit *>("ThumbnailsViewEditor");
    QTest::keyClicks(editor, "z");
    QTest::keyClick(editor, Qt::Key_Tab);
    QVERIFY(QFile::exists(path("p/z.jpg")));
    QCOMPARE(m_view->currentIndex(), next);
}

void TestThumbnailsView::deletingByTheMenu()
{
    for (const bool isAgreed : {false, true}) {
        bool asked = false;
        QTimer::singleShot(0, m_view.get(), [&] {
            auto *const menu = m_view->findChild<QMenu *>("thumbnailsViewContextMenu");
            QVERIFY(menu);
            onModalDialog([&](QDialog &question) {
                asked = true;
                question.findChild<QAbstractButton *>(isAgreed ? "yesButton" : "noButton")->click();
            });
            const auto entries = menu->actions();
            menu->setActiveAction(*std::ranges::find(entries, "Delete", &QAction::text));
            QTest::keyClick(menu, Qt::Key_Return);
        });
        const QPoint place = m_view->visualRect(find("p/b.jpg")).center();
        QContextMenuEvent click(QContextMenuEvent::Mouse, place, m_view->mapToGlobal(place));
        QCoreApplication::sendEvent(m_view->viewport(), &click);
        QVERIFY(asked);
        QCOMPARE(QFile::exists(path("p/b.jpg")), !isAgreed);
        QTRY_COMPARE_WITH_TIMEOUT(find("p/b.jpg").isValid(), !isAgreed, kPatience);
    }
    QVERIFY(QFile::exists(path("p/a.jpg")) && QFile::exists(path("p/A.jpg")));
    QVERIFY(QFile::exists(qEnvironmentVariable("XDG_DATA_HOME") + "/Trash/files/b.jpg"));
}

void TestThumbnailsView::fileGoesWhileItsNewNameIsRefused()
{
    m_view->edit(find("p/b.jpg"));
    auto *const editor = m_view->findChild<QLineEdit *>("ThumbnailsViewEditor");
    QTest::keyClicks(editor, "a"); // the name of another file
    bool isShown = false;
    onModalDialog([&](QDialog &message) {
        QVERIFY(run("rm -r p"));
        QTRY_VERIFY_WITH_TIMEOUT(!find("p/b.jpg").isValid(), kPatience);
        isShown = true;
        message.accept();
    });
    QTest::keyClick(editor, Qt::Key_Return);
    QTRY_VERIFY_WITH_TIMEOUT(isShown, kPatience);
}

void TestThumbnailsView::lookingAtANameKeepsIt_data()
{
    QTest::addColumn<QString>("name");
    QTest::newRow("long") << QString(250, 'x') + ".jpg";
    QTest::newRow("with a space at its end") << "trail .jpg";
    QTest::newRow("of another system") << "a:b?\\c.jpg";
}

void TestThumbnailsView::lookingAtANameKeepsIt()
{
    QFETCH(QString, name);
    writePicture(path("p/" + name), Qt::red);
    QTRY_VERIFY_WITH_TIMEOUT(find("p/" + name).isValid(), kPatience);
    m_view->edit(find("p/" + name));
    auto *const editor = m_view->findChild<QLineEdit *>("ThumbnailsViewEditor");
    QCOMPARE(editor->text() + ".jpg", name);
    QTest::keyClicks(editor, "1");
    QTest::keyClick(editor, Qt::Key_Backspace);
    QTest::keyClick(editor, Qt::Key_Return);
    QVERIFY(QFile::exists(path("p/" + name)));
}

void TestThumbnailsView::selectsAFileWhenItComes()
{
    const QPersistentModelIndex before = find("p/a.jpg");
    m_view->setCurrentIndex(before);
    m_view->selectFile(path("p/b.jpg"));
    QCOMPARE(m_view->selectionModel()->selectedIndexes(), QModelIndexList{find("p/b.jpg")});

    QVERIFY(run("for i in $(seq 100); do cp p/a.jpg p-old/$i.jpg; done"));
    m_view->showFolder(path("p-old"));
    m_view->selectFile(path("p-old/99.jpg"));
    QTRY_COMPARE_WITH_TIMEOUT(m_view->model()->rowCount(), 100, kPatience);
    QTRY_COMPARE(m_view->selectionModel()->selectedIndexes(),
                 QModelIndexList{find("p-old/99.jpg")});
    QVERIFY(m_view->viewport()->rect().intersects(m_view->visualRect(find("p-old/99.jpg"))));

    m_view->selectFile(path("p/a.jpg")); // of another folder
    QVERIFY(m_view->selectionModel()->selectedIndexes().isEmpty());
}

void TestThumbnailsView::cursor()
{
    m_view->setCurrentIndex(m_view->model()->index(1, 0)); // the last of its row
    QTest::keyClick(m_view.get(), Qt::Key_Right);
    QCOMPARE(m_view->currentIndex().row(), 2);
    QTest::keyClick(m_view.get(), Qt::Key_Right);
    QCOMPARE(m_view->currentIndex().row(), 2);
    QTest::keyClick(m_view.get(), Qt::Key_Left);
    QCOMPARE(m_view->currentIndex().row(), 1);
}

void TestThumbnailsView::columns()
{
    for (const int columns : {7, 10, 2, 3}) {
        m_view->resize(1000, 300);
        m_view->setVignetteSize(columns);
        QCOMPARE(m_view->vignetteSize(), columns);
        QVERIFY(m_view->gridSize().width() * columns < m_view->width());
    }
    m_view->setVignetteSize(1);
    m_view->setVignetteSize(11);
    QCOMPARE(m_view->vignetteSize(), 3);
    m_view->resize(1, 1);
}

void TestThumbnailsView::fingersZoomByNotches()
{
    const QSignalSpy zoomed(m_view.get(), &CThumbnailsView::zoomFileBrowserView);
    const QPointF at(20, 20);
    for (int i = 0; i < 16; ++i) {
        QWheelEvent event(at, m_view->mapToGlobal(at), {}, {i % 2, -15}, {}, Qt::ControlModifier,
                          Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(m_view->viewport(), &event);
    }
    QCOMPARE(zoomed, (QList<QVariantList>{{-1}, {-1}}));
}

void TestThumbnailsView::narrowerViewHidesNothing()
{
    for (int width = 600; width < 700; ++width) { // in one of them the cells keep their size
        m_view->resize(1000, 300);
        m_view->setVignetteSize(3);
        QCOMPARE(m_view->visualRect(find("p/b.jpg")).top(), 0);
        m_view->resize(width, 300);
        for (const char *name : {"p/A.jpg", "p/a.jpg", "p/b.jpg"})
            QVERIFY(m_view->visualRect(find(name)).right() < width);
    }
}

void TestThumbnailsView::firstRowsStayInSight()
{
    QVERIFY(run("for i in $(seq 40); do cp p/a.jpg p/$i.jpg; done"));
    QTRY_COMPARE_WITH_TIMEOUT(m_view->model()->rowCount(), 43, kPatience);
    m_view->setVignetteSize(4);
    m_view->setVignetteSize(2);
    QCOMPARE(m_view->indexAt({20, 20}).row(), 0);
    // Further down, those in the middle do.
    m_view->scrollTo(find("a.jpg"), QListView::PositionAtCenter);
    m_view->setVignetteSize(3);
    QVERIFY(m_view->viewport()->rect().contains(m_view->visualRect(find("a.jpg")).center()));
}

TEST_CLASS(TestThumbnailsView)
#include "tst_thumbnailsview.moc"

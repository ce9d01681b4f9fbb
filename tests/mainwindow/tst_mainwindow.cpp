#include "backgroundsaver/saverprocesses.h"
#include "browser/files/filedatamodel.h"
#include "browser/views/thumbnailsview.h"
#include "controls/bubblesliders.h"
#include "corrections/basecorrectiontoolpane.h"
#include "corrections/correctionids.h"
#include "corrections/outsidepanelwidget.h"
#include "editor/rulertoolbar.h"
#include "editor/undocontroller.h"
#include "exchange/photoshopdatastructure.h"
#include "kit/modaldialog.h"
#include "onboarding/onboardingdialog.h"
#include "program.h"
#include "support/testsuite.h"
#include "support/withshare.h"
#include "utils/background.h"
#include "utils/languagemanager.h"
#include "utils/loggedlines.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QCloseEvent>
#include <QComboBox>
#include <QDockWidget>
#include <QDragEnterEvent>
#include <QFileDialog>
#include <QFileInfo>
#include <QGraphicsView>
#include <QImageReader>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QMenu>
#include <QMenuBar>
#include <QMessageBox>
#include <QMimeData>
#include <QProcess>
#include <QPushButton>
#include <QScreen>
#include <QSignalSpy>
#include <QSplitter>
#include <QTimer>
#include <QWindow>

namespace {

// Chooses the file, then takes the quality as it is proposed.
void answerSaveDialogs(const QString &path)
{
    onModalDialog([path](QDialog &dialog) {
        answerModalDialog("okButton");
        dialog.findChild<QLineEdit *>("fileNameEdit")->setText(path);
        dialog.accept();
    });
}

bool isSaved(const QString &path)
{
    return QTest::qWaitFor(
        [&] { return QFileInfo(path).size() > 0 && !CBackgroundSaver::instance().isProcessing(); },
        kPatience);
}

/// Answers "Save As" with a folder that is deleted before the file is written.
void saveInLostFolder(const Program &program)
{
    const QDir folder(program.folder.path());
    QVERIFY(folder.mkdir("new"));
    onModalDialog([=, path = program.path("new/a.jpg")](QDialog &dialog) {
        onModalDialog([=](QDialog &quality) {
            QVERIFY(folder.rmdir("new"));
            quality.accept();
        });
        dialog.findChild<QLineEdit *>("fileNameEdit")->setText(path);
        dialog.accept();
    });
}

} // namespace

class TestMainWindow : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void firstStart();
    void thumbnailsKeepTheirSize();
    void closedWindowGetsNoWelcome();
    void aDaysWork();
    void comparingShowsTheOriginal();
    void proposedFolderCanBeWrittenTo();
    void nextPictureIsChosenBesideThisOne();
    void minimizedWindowStaysMaximized();
    void browserShowsThePictureJustLeft();
    void browserNoticesWhatTheSystemDoesNotReport_data();
    void browserNoticesWhatTheSystemDoesNotReport();
    void openedPictureFollowsItsFolder();
    void slowlyReplacedPictureKeepsItsName();
    void renamedPictureIsSavedWhereItIs();
    void refusedPictureOpensOnceItIsWhole();
    void emptyRecentMenusAreDisabled();
    void deletedFoldersLeaveTheirMenu();
    void desktopChangesFullScreen();
    void fitsEachScreen();
    void toolBarsFitNarrowWindows();
    void orderOfPanels();
    void panelsFloatAgain();
    void undoStepsOfTools();
    void resettingNothingIsNoStep();
    void quickTurnsAllCount();
    void undoGivesTheKeyboardBack();
    void guidesGiveTheKeyboardBack();
    void openListsHaveAllKeys();
    void impossibleStepsAreExplained_data();
    void impossibleStepsAreExplained();
    void impossibleStepsLeaveThePictureOpen();
    void closing_data();
    void closing();
    void closedWindowShowsNoMessage();
    void closingWhileTheSaverHangs_data();
    void closingWhileTheSaverHangs();
    void closingWhileACopyWaits();
    void closingWhileAShareIsSilent();
    void savingWaitsForItsShare();
    void failedSaveLeavesThePictureChanged();
    void failedSaveIsReportedWhileAnotherPictureLoads();
    void newFilesAreNotReplacedUnasked_data();
    void newFilesAreNotReplacedUnasked();
    void unfinishedCopyIsReplacedIfAgreed_data();
    void unfinishedCopyIsReplacedIfAgreed();
    void newestFileIsShown();
    void newestCopyIsShown_data();
    void newestCopyIsShown();
    void nextPictureWhileOneIsSaved_data();
    void nextPictureWhileOneIsSaved();
    void savingFailsWhileTheNextPictureIsChosen();
    void newerFilesAreNotOverwrittenUnasked_data();
    void newerFilesAreNotOverwrittenUnasked();
    void filmsAreNotLostUnasked();
    void interruptedSavesAreOffered();
    void filesBeingSavedAreNotOffered();
    void anotherPictureKeepsTheWindowOpen();
    void anotherPictureReplacesTheOneThatLoads();
    void silentShareHoldsUpNoOtherPicture();
    void escapeKeepsThePresentPicture();
    void secondStart_data();
    void secondStart();
    void missingMemoryIsReported();
    void reasonOfAFailedSaveIsShown();
    void endBeforeTheWindowShows();
    void hostsAskForSavingUnasked();
    void changesForAHostThatIsGone();
    void drops_data();
    void drops();
};

void TestMainWindow::initTestCase()
{
    JUV_NAMESPACE::CStorageLocation::initializeFromPreferencesFile();
}

void TestMainWindow::firstStart()
{
    JUV_NAMESPACE::CSettings().remove("MainWindow.geometry");
    {
        Program program;
        QVERIFY(program.window.isMaximized());
        program.window.open({program.path("a.jpg")});
        program.window.showOnboardingIfNeeded();
        bool hasPicture = false;
        bool isWelcomed = false;
        onModalDialog([&](QDialog &dialog) {
            hasPicture = program.engine.isPictureLoaded();
            isWelcomed = qobject_cast<COnboardingDialog *>(&dialog);
            dialog.reject();
        });
        QVERIFY(program.isReady("a.jpg"));
        QTRY_VERIFY(isWelcomed);
        QVERIFY(hasPicture);
        program.window.showNormal();
        QVERIFY(program.close());
    }
    QVERIFY(!Program().window.isMaximized());
}

void TestMainWindow::thumbnailsKeepTheirSize()
{
    JUV_NAMESPACE::CSettings().remove("imagesVignetteSize");
    for (const int columns : {5, 8, 8}) {
        Program program;
        const auto *view = program.window.findChild<CThumbnailsView *>("imageBrowserView");
        program.window.showNormal();
        program.window.setMinimumSize(0, 0);
        program.window.resize(500, 600); // as if it were maximized only later
        const int width = view->width();
        QCoreApplication::processEvents();
        program.window.showMaximized();
        QTRY_VERIFY(view->width() > width);
        QCOMPARE(view->vignetteSize(), columns);
        auto *slider = program.window.findChild<CIntegerBubbleCESlider *>("thumbnailSizeSlider");
        QCOMPARE(slider->getLogicValue(), 12 - columns);
        slider->setValue(4, true);
        QCOMPARE(view->vignetteSize(), 8);

        const int side = view->gridSize().width(); // which only grows into the rest of the row
        auto *const border = program.window.findChild<QSplitter *>("imageBrowserPage")->handle(1);
        QTest::mousePress(border, Qt::LeftButton);
        QTest::mouseMove(border, border->rect().center() + QPoint(view->width() / 2, 0));
        QTest::mouseRelease(border, Qt::LeftButton);
        QVERIFY(view->vignetteSize() < 6);
        QVERIFY(view->gridSize().width() > side * 0.8);
        program.window.showNormal();
        QVERIFY(program.close());
    }
}

// It would keep the program from ending.
void TestMainWindow::closedWindowGetsNoWelcome()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.window.showOnboardingIfNeeded();
    QVERIFY(program.close());
    bool isWelcomed = false;
    QTimer::singleShot(0, &program.window, [&] {
        if (auto *welcome = program.window.findChild<COnboardingDialog *>()) {
            isWelcomed = true;
            welcome->reject();
        }
    });
    QCoreApplication::processEvents();
    QVERIFY(!isWelcomed);
}

void TestMainWindow::aDaysWork()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    const QAction *undo = program.action("actionUndo");
    QVERIFY(!undo->isEnabled());

    // When the panels show again, the picture keeps the arrow keys.
    const QWidget *focused = program.window.focusWidget();
    QVERIFY(focused);
    program.action("actionHide_Controls")->trigger();
    program.action("actionHide_Controls")->trigger();
    QCOMPARE(program.window.focusWidget(), focused);

    program.action("actionCrop")->trigger();
    QCOMPARE(program.corrections.currentCorrectionID(), QString("Crop"));
    QVERIFY(!program.action("actionSave_As")->isEnabled()); // not before the tool is closed
    program.action("actionCrop")->trigger();
    QVERIFY(program.isReady("a.jpg"));
    QVERIFY(program.rotate());
    const QSize turned = program.engine.getSizeOfProcessedResultImage();
    QVERIFY(turned.height() > turned.width());

    program.action("actionUndo")->trigger();
    QTRY_COMPARE(program.engine.getSizeOfProcessedResultImage(), turned.transposed());
    program.action("actionRedo")->trigger();
    QTRY_COMPARE(program.engine.getSizeOfProcessedResultImage(), turned);
    QVERIFY(program.isReady("a.jpg"));

    answerSaveDialogs(program.path("saved.jpg"));
    program.action("actionSave_As")->trigger();
    QVERIFY(isSaved(program.path("saved.jpg")));

    // No question is asked about what is saved.
    QTRY_VERIFY_WITH_TIMEOUT(program.action("actionSwitchToNextFile")->isEnabled(), kPatience);
    program.action("actionSwitchToNextFile")->trigger();
    QVERIFY(program.isReady("b.jpg"));
    QVERIFY(program.close());
}

void TestMainWindow::comparingShowsTheOriginal()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    auto *view = program.window.findChild<QGraphicsView *>("graphicsViewSingle");
    const auto redInTheMiddle = [view] { // it grows from left to right
        const QImage shown = view->viewport()->grab().toImage();
        return shown.pixelColor(shown.rect().center()).red();
    };
    program.engine.addCEDictionaryParameters({{"CropActive", true},
                                              {"CropAuto", false},
                                              {"CropRect", Juv::ValueArray{0.0, 0.0, 0.4, 1.0}}});
    QTRY_VERIFY_WITH_TIMEOUT(std::abs(redInTheMiddle() - 51) < 10, kPatience);
    QVERIFY(program.isReady("a.jpg"));

    QAction *compare = program.action("actionCompareBeforeVsAfter");
    compare->trigger();
    QTRY_VERIFY_WITH_TIMEOUT(std::abs(redInTheMiddle() - 128) < 10, kPatience);
    QTest::keyRelease(view, Qt::Key_D);
    QVERIFY(!compare->isChecked());
    QTRY_VERIFY_WITH_TIMEOUT(std::abs(redInTheMiddle() - 51) < 10, kPatience);
}

void TestMainWindow::proposedFolderCanBeWrittenTo()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    JUV_NAMESPACE::CSettings().setValue("JuvLastSaveDir", "/proc/sys"); // not even by root
    QString proposed;
    onModalDialog([&](QDialog &dialog) {
        proposed = dynamic_cast<QFileDialog &>(dialog).selectedFiles().value(0);
        dialog.reject();
    });
    program.action("actionSave_As")->trigger();
    QCOMPARE(proposed, program.path("a_JuvOT.jpg"));
}

void TestMainWindow::nextPictureIsChosenBesideThisOne()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QString folder;
    onModalDialog([&](QDialog &dialog) {
        folder = dynamic_cast<QFileDialog &>(dialog).directory().path();
        dialog.reject();
    });
    program.action("action_Open")->trigger();
    QCOMPARE(folder, program.folder.path());

    // The program doesn't remember pictures from a host.
    JUV_NAMESPACE::CSettings().setValue("mw.recentFolder", "/chosen");
    {
        CProcessEngine engine;
        CCorrectionModuleHost corrections(&engine, nullptr);
        CMainWindow window(engine, corrections, ApplicationMode::Lightroom);
        QVERIFY(window.openFile(program.path("b.jpg")));
    }
    QCOMPARE(JUV_NAMESPACE::CSettings().value("mw.recentFolder").toString(), "/chosen");
}

void TestMainWindow::minimizedWindowStaysMaximized()
{
    Program program;
    program.window.showMaximized();
    program.window.open({program.path("a.jpg")});
    program.window.showMinimized();
    QVERIFY(program.isReady("a.jpg"));
    QVERIFY(!program.window.isMinimized());
    QVERIFY(program.window.isMaximized());
}

void TestMainWindow::browserShowsThePictureJustLeft()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QTRY_VERIFY_WITH_TIMEOUT(program.action("actionSwitchToNextFile")->isEnabled(), kPatience);
    program.action("actionSwitchToNextFile")->trigger();
    QVERIFY(program.isReady("b.jpg"));
    const QMenu *recent = program.action("actionRecent_images")->menu();
    QVERIFY(recent->actions().first()->text().endsWith("a.jpg"));
    QVERIFY(program.rotate()); // that makes it a recent one
    QTRY_VERIFY(recent->actions().first()->text().endsWith("b.jpg"));

    program.action("actionUndo")->trigger();
    QTRY_VERIFY_WITH_TIMEOUT(!program.action("action_Save")->isEnabled(), kPatience);
    QVERIFY(program.isReady("b.jpg"));
    program.action("action_Close")->trigger();
    for (const char *name : {"imageBrowserView", "recentFilesView"}) {
        const auto *view = program.window.findChild<QListView *>(name);
        QTRY_COMPARE_WITH_TIMEOUT(view->currentIndex().data().toString(), "b", kPatience);
        QVERIFY(view->selectionModel()->isSelected(view->currentIndex()));
    }

    // A renamed picture keeps its place among the recent ones.
    QVERIFY(QFile::rename(program.path("a.jpg"), program.path("c.jpg")));
    QTRY_VERIFY_WITH_TIMEOUT(recent->actions().at(1)->text().endsWith("c.jpg"), kPatience);
    const auto *view = program.window.findChild<QListView *>("recentFilesView");
    QTRY_COMPARE_WITH_TIMEOUT(view->model()->index(1, 0).data().toString(), "c", kPatience);
}

void TestMainWindow::browserNoticesWhatTheSystemDoesNotReport_data()
{
    QTest::addColumn<bool>("byKey");
    QTest::newRow("F5") << true;
    QTest::newRow("coming back to the window") << false;
}

void TestMainWindow::browserNoticesWhatTheSystemDoesNotReport()
{
    QFETCH(bool, byKey);
    Program program;
    const QDir folder(program.folder.path());
    QVERIFY(folder.mkdir("shown"));
    QVERIFY(QFile::link(program.path("a.jpg"), program.path("shown/link.jpg")));
    program.window.open({program.path("shown")});
    const auto *view = program.window.findChild<QListView *>("imageBrowserView");
    QTRY_COMPARE_WITH_TIMEOUT(view->model()->rowCount(), 1, kPatience);
    backgroundThreads()->waitForDone(); // so that it knows what there was
    QCoreApplication::processEvents();

    QVERIFY(QFile::remove(program.path("a.jpg"))); // no change in the shown folder
    if (byKey)
        QTest::keyClick(&program.window, Qt::Key_F5);
    else
        emit qApp->applicationStateChanged(Qt::ApplicationActive);
    QTRY_COMPARE_WITH_TIMEOUT(view->model()->rowCount(), 0, kPatience);
}

void TestMainWindow::openedPictureFollowsItsFolder()
{
    Program program;
    const QDir folder(program.folder.path());
    QVERIFY(folder.mkdir("old"));
    for (const char *name : {"a.jpg", "b.jpg"})
        QVERIFY(QFile::copy(program.path(name), folder.filePath("old/") + name));
    program.window.open({program.path("old/b.jpg")});
    QVERIFY(program.isReady("b.jpg"));
    const auto *counter = program.window.findChild<QLabel *>("actionImageCounterLabel_button");
    QTRY_COMPARE_WITH_TIMEOUT(counter->text(), "2/2", kPatience);
    QVERIFY(QDir().rename(program.path("old"), program.path("new")));
    QTRY_COMPARE_WITH_TIMEOUT(program.engine.currentFilePath(), program.path("new/b.jpg"),
                              kPatience);
    QTRY_COMPARE_WITH_TIMEOUT(counter->text(), "2/2", kPatience);

    // It is moved away, which leaves the browser in the folder above, and another takes its place.
    QVERIFY(folder.mkdir("away"));
    QVERIFY(QDir().rename(program.path("new"), program.path("away/new")));
    QTRY_COMPARE_WITH_TIMEOUT(counter->text(), "1/2", kPatience);
    QVERIFY(QDir().rename(program.path("away/new"), program.path("new")));
    QTRY_COMPARE_WITH_TIMEOUT(counter->text(), "2/2", kPatience);
    QVERIFY(QFile::rename(program.path("new/b.jpg"), program.path("new/c.jpg")));
    QVERIFY(program.isReady("c.jpg"));
}

/// As by a program that moves the old file away, writes a new one and deletes the old.
void TestMainWindow::slowlyReplacedPictureKeepsItsName()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(QFile::rename(program.path("a.jpg"), program.path("old.jpg")));
    QVERIFY(program.isReady("old.jpg"));
    QVERIFY(QFile::copy(program.path("b.jpg"), program.path("a.jpg")));
    QVERIFY(QFile::remove(program.path("old.jpg")));
    QVERIFY(program.isReady("a.jpg"));
}

/// Also when that happens while the user chooses the quality. New times alone raise no question.
void TestMainWindow::renamedPictureIsSavedWhereItIs()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    QVERIFY(QProcess::execute("touch", {program.path("a.jpg")}) == 0);
    onModalDialog([&](QDialog &quality) {
        QVERIFY(!quality.findChild<QWidget *>("overwriteButton"));
        QVERIFY(QFile::rename(program.path("a.jpg"), program.path("c.jpg")));
        QVERIFY(QProcess::execute("touch", {program.path("c.jpg")}) == 0);
        QTRY_VERIFY_WITH_TIMEOUT(program.window.windowTitle().endsWith("c.jpg"), kPatience);
        quality.accept();
    });
    program.action("action_Save")->trigger();
    QVERIFY(program.isReady("c.jpg"));
    QVERIFY(!program.action("action_Save")->isEnabled());
    QVERIFY(!QFileInfo::exists(program.path("a.jpg")));
}

/// As when it is still being copied, which ends while the message is open.
void TestMainWindow::refusedPictureOpensOnceItIsWhole()
{
    Program program;
    QFile picture(program.path("b.jpg"));
    QVERIFY(picture.open(QIODevice::ReadWrite));
    const QByteArray whole = picture.readAll();
    QVERIFY(picture.resize(whole.size() / 2));
    QVERIFY(program.open("a.jpg"));
    QAction &next = *program.action("actionSwitchToNextFile");
    QTRY_VERIFY_WITH_TIMEOUT(next.isEnabled(), kPatience);

    const auto *files = program.window.findChild<QListView *>("imageBrowserView")->model();
    const auto knownSize = [&] {
        return files->index(1, 0).data(CFileDataModel::FileSizesRole).value<QList<qlonglong>>();
    };
    bool isRefused = false;
    onModalDialog([&](QDialog &refusal) {
        picture.seek(0);
        picture.write(whole);
        picture.close();
        QTRY_COMPARE_WITH_TIMEOUT(knownSize(), QList<qlonglong>{whole.size()}, kPatience);
        isRefused = true;
        refusal.accept();
    });
    next.trigger();
    QTRY_VERIFY_WITH_TIMEOUT(isRefused, kPatience);
    QVERIFY(program.isReady("a.jpg"));
    next.trigger();
    QVERIFY(program.isReady("b.jpg"));
}

void TestMainWindow::emptyRecentMenusAreDisabled()
{
    JUV_NAMESPACE::CSettings().remove("recent-files");
    Program program;
    const QAction *recent = program.action("actionRecent_images");
    QVERIFY(!recent->isEnabled());
    QVERIFY(program.open("a.jpg"));
    QVERIFY(recent->isEnabled());
}

void TestMainWindow::deletedFoldersLeaveTheirMenu()
{
    Program program;
    QDir folder(program.folder.path());
    QVERIFY(folder.mkdir("gone"));
    program.window.open({program.path("gone")});
    program.window.open({program.folder.path()});
    const QMenu *recent = program.action("actionRecent_folders")->menu();
    QTRY_VERIFY(recent->actions().at(1)->text().endsWith("gone"));
    QVERIFY(folder.rmdir("gone"));
    emit program.window.findChild<QMenu *>("menu_File")->aboutToShow();
    QTRY_VERIFY(std::ranges::none_of(
        recent->actions(), [](const QAction *action) { return action->text().endsWith("gone"); }));
}

void TestMainWindow::desktopChangesFullScreen()
{
    const auto place = [] { return JUV_NAMESPACE::CSettings().value("MainWindow.geometry"); };
    QVERIFY(Program().close());
    const QVariant before = place();
    QVERIFY(!before.toByteArray().isEmpty());
    {
        Program program;
        program.window.setWindowState(Qt::WindowFullScreen);
        QVERIFY(program.action("actionFull_Screen")->isChecked());
        QVERIFY(program.close());
        QCOMPARE(place(), before);
    }
    Program program;
    program.action("actionFull_Screen")->trigger();
    QVERIFY(program.window.menuBar()->isHidden());
    program.window.setWindowState(Qt::WindowNoState);
    QVERIFY(!program.window.menuBar()->isHidden());
    QVERIFY(!program.action("actionFull_Screen")->isChecked());
}

void TestMainWindow::fitsEachScreen()
{
    constexpr int kTitleBar = 30;
    Program program;
    for (const QScreen *screen : QGuiApplication::screens()) {
        program.window.move(screen->geometry().topLeft());
        QCOMPARE(program.window.screen(), screen);
        const QSize room = screen->availableSize() - QSize(0, kTitleBar);
        QCOMPARE(program.window.minimumSize().boundedTo(room), program.window.minimumSize());
    }
}

void TestMainWindow::toolBarsFitNarrowWindows()
{
    auto &languages = JUV_NAMESPACE::CLanguageManager::instance();
    languages.loadLanguageForApp();
    const int before = languages.currentLanguageIndex();
    const auto restored = qScopeGuard([&] { languages.changeLanguage(before); });
    Program program;
    program.window.showNormal();
    program.window.resize(1024, 720);
    QVERIFY(program.open("a.jpg"));
    const QWidget *strip = program.window.findChild<QWidget *>("correctionToolPane");
    for (const unsigned longWords : {1031, 1036}) {
        QVERIFY(languages.changeLanguage(languages.getLanguageIndexFromID(longWords)));
        for (const char *tool : {"pointTool", "warpGrid8x8", "cropTool", "tiltshiftTool"}) {
            auto *button = program.window.findChild<QAbstractButton *>(tool);
            button->click();
            QTRY_VERIFY(strip->isVisible());
            QCoreApplication::processEvents();
            for (const auto *bar : strip->findChildren<CBaseCorrectionToolPane *>()) {
                if (bar->isVisible())
                    QVERIFY2(bar->minimumSizeHint().width() <= bar->width(), tool);
            }
            button->click();
            QTRY_VERIFY(!strip->isVisible());
        }
    }
}

void TestMainWindow::orderOfPanels()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QMap<int, QString> panels; // by their places
    for (const auto *panel : program.window.findChildren<COutsidePanelWidget *>())
        panels.insert(panel->y(), panel->property("GUID").toString().section('}', 1));
    using namespace CorrectionIds;
    QCOMPARE(panels.values(),
             QStringList({Distortion, Anamorphosis, Keystoning, Warp, Horizon, Crop, TiltShift}));
}

void TestMainWindow::panelsFloatAgain()
{
    const QPoint place(120, 80);
    for (const bool floats : {true, false}) {
        {
            Program program;
            QVERIFY(program.open("a.jpg"));
            auto *dock = program.window.findChild<QDockWidget *>();
            dock->setFloating(floats);
            if (floats) {
                dock->move(place);
                dock->close(); // as the end of a session does with all windows, in any order
            }
            QVERIFY(program.close());
        }
        Program program;
        QVERIFY(program.open("a.jpg"));
        const auto *dock = program.window.findChild<QDockWidget *>();
        QCOMPARE(dock->isFloating(), floats);
        QVERIFY(dock->isVisible());
        QVERIFY(!floats || dock->pos() == place);
    }
}

void TestMainWindow::undoStepsOfTools()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    const QAction *undo = program.action("actionUndo");
    for (const char *tool : {"cropTool", "rectTool", "horizonHTool", "warpGrid4x4"}) {
        auto *button = program.window.findChild<QAbstractButton *>(tool);
        button->click();
        QVERIFY2(undo->isEnabled(), tool);
        const int steps = CUndoController::instance().stack()->count();
        program.window.findChildren<CBaseCorrectionToolPane *>()
            .last()
            ->findChild<QAbstractButton *>("resetButton")
            ->click();
        QVERIFY2(CUndoController::instance().stack()->count() == steps, tool); // it was unused
        program.corrections.cancelCurrentCorrection();
        QVERIFY2(!undo->isEnabled(), tool); // nothing has changed
    }

    program.action("actionCrop")->trigger();
    program.action("actionGuideEdit")->trigger(); // closes the tool
    QCOMPARE(program.corrections.currentCorrection(), nullptr);
    program.action("actionUndo")->trigger();
    QCOMPARE(program.corrections.currentCorrectionID(), QString("Crop"));
    program.action("actionRedo")->trigger();
    QCOMPARE(program.corrections.currentCorrection(), nullptr);
}

void TestMainWindow::resettingNothingIsNoStep()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.window.activateWindow();
    const QUndoStack &steps = *CUndoController::instance().stack();
    const auto resetAll = [&] {
        program.window.findChild<QAbstractButton *>("resetAllCorrections")->click();
    };
    auto *slider = program.window.findChild<QWidget *>("angleSlider_Slider");
    for (const bool isTurned : {false, true}) {
        if (isTurned)
            QTest::keyClick(slider, Qt::Key_Right);
        QVERIFY(program.isReady("a.jpg"));
        QVERIFY(program.rotate());
        program.action("actionUndo")->trigger();
        QCOMPARE(steps.canUndo(), isTurned);
        for (const auto *panel : program.window.findChildren<COutsidePanelWidget *>()) {
            if (isTurned && panel->isAncestorOf(slider))
                continue;
            panel->findChild<QAbstractButton *>("pushButtonReset")->click();
            QVERIFY2(steps.canRedo(), qPrintable(panel->property("GUID").toString()));
        }
        resetAll();
        QCOMPARE(steps.canRedo(), !isTurned);
    }
    const int count = steps.count();
    resetAll();
    QCOMPARE(steps.count(), count);

    for (const char *turn : {"actionMirrorH", "actionRotate_Right"}) {
        program.action(turn)->trigger();
        QVERIFY(program.isReady("a.jpg"));
        const int turned = steps.count();
        for (const auto *panel : program.window.findChildren<COutsidePanelWidget *>()) {
            panel->findChild<QAbstractButton *>("pushButtonReset")->click();
            QVERIFY2(steps.count() == turned, qPrintable(panel->property("GUID").toString()));
        }
    }
}

// Each comes while the picture is still being rendered for the one before.
void TestMainWindow::quickTurnsAllCount()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    const ImageOrientation start = program.engine.currentImageOrientation();
    const QUndoStack &steps = *CUndoController::instance().stack();
    for (int turn = 1; turn <= 3; ++turn) {
        program.action("actionRotate_Left")->trigger();
        QCOMPARE(steps.count(), turn);
    }
    QVERIFY(program.isReady("a.jpg"));
    QVERIFY(program.engine.currentImageOrientation() ==
            start.transformed(ImageOrientation::Action::RotateRight));
    QCOMPARE(program.engine.getSizeOfProcessedResultImage(), QSize(400, 600));
}

void TestMainWindow::undoGivesTheKeyboardBack()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.window.activateWindow();
    auto *slider = program.window.findChild<QWidget *>("angleSlider_Slider");
    slider->setFocus();
    QTest::keyClick(slider, Qt::Key_Right);
    program.window.findChild<QWidget *>("graphicsViewSingle")->setFocus();
    program.action("actionUndo")->trigger();
    QCOMPARE(program.window.focusWidget(), slider);
}

void TestMainWindow::guidesGiveTheKeyboardBack()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.window.activateWindow();
    program.action("actionGuideEdit")->trigger();
    auto *bar = program.window.findChild<RulerToolbar *>();
    auto *apply = bar->findChild<QPushButton *>("applyButton");
    apply->setFocus();
    apply->click();
    QCOMPARE(program.window.focusWidget()->objectName(), "graphicsViewSingle");
}

void TestMainWindow::openListsHaveAllKeys()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.window.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&program.window));
    program.window.findChild<QAbstractButton *>("rectTool")->click();
    auto *list = program.window.findChild<QComboBox *>("cbAutoCorrectMode");
    for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Return}) {
        list->showPopup();
        QTest::keyClick(list->view(), key);
        QVERIFY(!list->view()->isVisible());
        QCOMPARE(program.corrections.currentCorrectionID(), QString("Keystoning"));
    }
}

void TestMainWindow::impossibleStepsAreExplained_data()
{
    QTest::addColumn<QString>("distortion");
    QTest::addColumn<int>("error");
    QTest::addColumn<QString>("explanation");
    QTest::newRow("automatic distortion") << "Auto" << 4 << "EXIF data";
    QTest::newRow("manual distortion") << "Barrel" << 4 << "current parameters";
    QTest::newRow("perspective") << "Auto" << 7 << "anchor points";
}

void TestMainWindow::impossibleStepsAreExplained()
{
    QFETCH(const QString, distortion);
    QFETCH(const int, error);
    QFETCH(const QString, explanation);

    Program program;
    QVERIFY(program.open("a.jpg"));
    program.engine.addCEDictionaryParameters(
        {{"DistortionActive", true}, {"DistortionType", distortion.toStdString()}});
    CUndoController::instance().createUndoCommand("Some step");
    QVERIFY(program.action("actionUndo")->isEnabled());

    QString text;
    onModalDialog([&](QDialog &dialog) {
        for (const QLabel *label : dialog.findChildren<QLabel *>())
            text += label->text();
        dialog.accept();
    });
    emit program.engine.processingError(error);
    QVERIFY2(text.contains(explanation), qPrintable(text));
    QVERIFY(!program.action("actionUndo")->isEnabled());
}

void TestMainWindow::impossibleStepsLeaveThePictureOpen()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.engine.addCEDictionaryParameters(
        {{"KeystoningActive", true},
         {"KeystoningMode", "Parallel"},
         {"KeystoningPoints", Juv::ValueArray{0.3, 0.3, 0.7, 0.7, 0.3, 0.7, 0.7, 0.3}}}); // a cross
    CUndoController::instance().createUndoCommand("Some step");
    onModalDialog([&](QDialog &question) {
        answerSaveDialogs(program.path("saved.jpg"));
        question.findChild<QAbstractButton *>("saveButton")->click();
    });
    program.window.openFromOutside({program.path("b.jpg")});
    QTRY_VERIFY_WITH_TIMEOUT(!program.action("actionUndo")->isEnabled(), kPatience);
    QVERIFY(program.isReady("a.jpg"));
}

void TestMainWindow::closing_data()
{
    QTest::addColumn<bool>("changed");
    QTest::addColumn<QString>("answer");
    QTest::addColumn<bool>("closes");
    QTest::newRow("unchanged") << false << QString() << true;
    QTest::newRow("save") << true << "saveButton" << true;
    QTest::newRow("don't save") << true << "discardButton" << true;
    QTest::newRow("cancel") << true << "cancelButton" << false;
    QTest::newRow("escape") << true << QString() << false;
}

void TestMainWindow::closing()
{
    QFETCH(bool, changed);
    QFETCH(QString, answer);
    Program program;
    QVERIFY(program.open("a.jpg"));
    const QString saved = program.path("saved.jpg");
    if (changed) {
        program.action("actionRotate_Left")->trigger(); // the preview may take a while
        onModalDialog([&](QDialog &dialog) {
            // Other requests to quit, from the desktop or the system, don't answer the question.
            QCloseEvent close;
            QCoreApplication::sendEvent(program.window.windowHandle(), &close);
            QEvent quit(QEvent::Quit);
            QCoreApplication::sendEvent(qApp, &quit);
            if (answer == "saveButton")
                answerSaveDialogs(saved);
            if (answer.isEmpty())
                dialog.reject();
            else
                dialog.findChild<QAbstractButton *>(answer)->click();
        });
    }
    QTEST(program.close(), "closes");
    QCOMPARE(QFileInfo::exists(saved), answer == "saveButton"); // before the window closed
}

void TestMainWindow::closedWindowShowsNoMessage()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    onModalDialog([&](QDialog &question) {
        emit program.engine.processingError(7);
        question.findChild<QAbstractButton *>("discardButton")->click();
    });
    QVERIFY(program.close());
    bool isShown = false;
    QTimer::singleShot(100, &program.window, [&] {
        if (QWidget *message = QApplication::activeModalWidget())
            isShown = message->close();
    });
    QTest::qWait(200);
    QVERIFY(!isShown);
}

void TestMainWindow::closingWhileTheSaverHangs_data()
{
    QTest::addColumn<bool>("closesAgain");
    QTest::addColumn<QString>("answer");
    QTest::newRow("closed again") << true << "dontQuitButton";
    QTest::newRow("closed again, without saving") << true << "quitWithoutSavingButton";
    QTest::newRow("cancelled") << false << "dontQuitButton";
}

// Each way to end the wait shows what isn't saved.
void TestMainWindow::closingWhileTheSaverHangs()
{
    QFETCH(bool, closesAgain);
    QFETCH(QString, answer);
    QList<pid_t> savers;
    {
        Program program;
        QVERIFY(program.open("a.jpg"));
        QVERIFY(program.rotate());
        QString message;
        connect(&CBackgroundSaver::instance(), &CBackgroundSaver::backgroundProcessingStarted,
                &program.window, [&] {
                    savers = saverProcesses();
                    signalSavers(SIGSTOP);
                    QTimer::singleShot(500, &program.window, [&] {
                        onModalDialog([&](QDialog &dialog) {
                            message = dialog.findChild<QLabel *>("textLabel")->text();
                            dialog.findChild<QAbstractButton *>(answer)->click();
                        });
                        QCloseEvent close; // as the desktop sends it
                        if (closesAgain)
                            QCoreApplication::sendEvent(program.window.windowHandle(), &close);
                        else
                            QTest::mouseClick(
                                program.window.findChild<QWidget *>("BackgroundProgressWidget")
                                    ->findChild<QWidget *>("cancelButton"),
                                Qt::LeftButton);
                    });
                });
        onModalDialog([&](QDialog &dialog) {
            answerSaveDialogs(program.path("saved.jpg"));
            dialog.findChild<QAbstractButton *>("saveButton")->click();
        });
        QCOMPARE(program.close(), answer == "quitWithoutSavingButton");
        QVERIFY2(message.contains("saved.jpg"), qPrintable(message));
        QCOMPARE(program.window.windowHandle()->handle() != nullptr, answer == "dontQuitButton");
        QVERIFY(!QFileInfo::exists(program.path("saved.jpg")));
    }
    for (const pid_t process : savers)
        kill(process, SIGKILL);
}

void TestMainWindow::closingWhileACopyWaits()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    const CBackgroundSaver &saver = CBackgroundSaver::instance();
    connect(&saver, &CBackgroundSaver::backgroundProcessingStarted, &program.window,
            [] { signalSavers(SIGSTOP); });
    const auto ended = qScopeGuard([] { signalSavers(SIGKILL); });
    answerSaveDialogs(program.path("saved.jpg"));
    program.action("actionSave_As")->trigger();

    answerModalDialog("dontQuitButton");
    QVERIFY(!program.close());
    QCOMPARE(saver.pendingFilesCount(), 1);
    answerModalDialog("quitWithoutSavingButton");
    QVERIFY(program.close());
    QCOMPARE(saver.pendingFilesCount(), 0);
}

void TestMainWindow::closingWhileAShareIsSilent()
{
    ONLY_WITH_SHARE(TestMainWindow)
    std::optional<SilentShare> share;
    QString text;
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    connect(&CBackgroundSaver::instance(), &CBackgroundSaver::backgroundProcessingStarted,
            &program.window, [&] {
                signalSavers(SIGSTOP);
                share.emplace();
                onModalDialog([&](QDialog &dialog) { // which opens by itself
                    text = dialog.findChild<QLabel *>("textLabel")->text();
                    dialog.findChild<QAbstractButton *>("quitWithoutSavingButton")->click();
                });
            });
    const auto ended = qScopeGuard([] { signalSavers(SIGKILL); });
    onModalDialog([&](QDialog &dialog) {
        answerSaveDialogs(qEnvironmentVariable(kShare) + "/saved.jpg");
        dialog.findChild<QAbstractButton *>("saveButton")->click();
    });
    QVERIFY(program.close());
    QVERIFY2(text.contains("saved.jpg"), qPrintable(text));
}

void TestMainWindow::savingWaitsForItsShare()
{
    ONLY_WITH_SHARE(TestMainWindow)
    Program program;
    const QString path = qEnvironmentVariable(kShare) + "/a.jpg";
    QVERIFY(QFile::copy(program.path("a.jpg"), path));
    program.window.open({path});
    QVERIFY(program.isReady("a.jpg"));
    QVERIFY(program.rotate());
    const QByteArray before = TestPictures::read(path);
    for (const bool givesUp : {true, false}) {
        SilentShare share;
        QString text;
        onModalDialog([&](QDialog &box) {
            text = box.findChild<QLabel *>("textLabel")->text();
            if (givesUp)
                return box.reject();
            connect(&box, &QDialog::finished, &program.window,
                    [] { answerModalDialog("okButton"); }); // the quality
            share.answer();
        });
        program.action("action_Save")->trigger();
        QVERIFY2(text.contains(qEnvironmentVariable(kShare)), qPrintable(text));
        QTRY_VERIFY_WITH_TIMEOUT(!program.engine.isProcessingActive(), kPatience);
        QCOMPARE(TestPictures::read(path) == before, givesUp);
    }
}

void TestMainWindow::failedSaveLeavesThePictureChanged()
{
    Program program;
    CBackgroundSaver &saver = CBackgroundSaver::instance();
    loggedLines(); // of other tests
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    saveInLostFolder(program);
    program.action("actionSave_As")->trigger();
    const QAction *save = program.action("action_Save");
    QVERIFY(!save->isEnabled());
    QTRY_VERIFY_WITH_TIMEOUT(save->isEnabled(), kPatience);
    answerModalDialog("cancelButton");
    QVERIFY(!program.close());

    QVERIFY(QDir(program.folder.path()).mkdir("new"));
    saver.add(saver.failedFiles().first());
    QVERIFY(isSaved(program.path("new/a.jpg")));
    const QString input = program.path("a.jpg");
    QCOMPARE(loggedLines().filter("BackgroundSaver imageSave"),
             (QStringList{QString("D CMainWindow::onImageSaveError: BackgroundSaver "
                                  "imageSaveError: %1 %2")
                              .arg(input, QString::number(ApplicationCommand::FolderNotFound)),
                          QString("D CMainWindow::onImageSaveComplete: BackgroundSaver "
                                  "imageSaveComplete: %1 %2")
                              .arg(input, program.path("new/a.jpg"))}));
    QVERIFY(!save->isEnabled());
    QVERIFY(program.close());
}

void TestMainWindow::failedSaveIsReportedWhileAnotherPictureLoads()
{
    Program program;
    Juv::ImageStatus status;
    Juv::SavePixelDataWithExifDeduceFormat(*TestPictures::gradient({12000, 8000}), nullptr,
                                           program.path("large.jpg").toStdString(), {}, &status);
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    onModalDialog([&](QDialog &question) {
        saveInLostFolder(program);
        question.findChild<QAbstractButton *>("saveButton")->click();
    });
    program.window.openFromOutside({program.path("large.jpg")});
    QTRY_VERIFY(!CBackgroundSaver::instance().failedFiles().isEmpty());
    bool asked = false;
    onModalDialog([&](QDialog &dialog) {
        asked = true;
        dialog.reject();
    });
    QVERIFY(!program.close());
    QVERIFY(asked);
}

void TestMainWindow::newFilesAreNotReplacedUnasked_data()
{
    QTest::addColumn<bool>("isComing");
    QTest::newRow("somebody takes the name while the user chooses the quality") << false;
    QTest::newRow("an earlier copy is still being written") << true;
}

void TestMainWindow::newFilesAreNotReplacedUnasked()
{
    QFETCH(bool, isComing);
    Program program;
    QVERIFY(program.open("a.jpg"));
    const QString path = program.path("new.jpg");
    const CBackgroundSaver &saver = CBackgroundSaver::instance();
    const auto ended = qScopeGuard([] { signalSavers(SIGKILL); });
    if (isComing) {
        connect(&saver, &CBackgroundSaver::backgroundProcessingStarted, &program.window,
                [] { signalSavers(SIGSTOP); });
        answerSaveDialogs(path);
        program.action("actionSave_As")->trigger();
    }
    bool asked = false;
    onModalDialog([&](QDialog &dialog) {
        onModalDialog([&](QDialog &quality) {
            if (!isComing)
                TestPictures::write(path, "of another program");
            onModalDialog([&](QDialog &question) {
                asked = true;
                onModalDialog([](QDialog &anotherName) { anotherName.reject(); });
                question.findChild<QAbstractButton *>("noButton")->click();
            });
            quality.accept();
        });
        dialog.findChild<QLineEdit *>("fileNameEdit")->setText(path);
        dialog.accept();
    });
    program.action("actionSave_As")->trigger();
    QVERIFY(asked);
    QCOMPARE(saver.pendingFilesCount(), isComing ? 1 : 0);
    QCOMPARE(TestPictures::read(path), isComing ? "" : "of another program");
}

void TestMainWindow::unfinishedCopyIsReplacedIfAgreed_data()
{
    QTest::addColumn<bool>("isCompleteByThen");
    QTest::newRow("the answer comes while it is written") << false;
    QTest::newRow("the answer comes when it is complete, and its saver gone") << true;
}

void TestMainWindow::unfinishedCopyIsReplacedIfAgreed()
{
    QFETCH(bool, isCompleteByThen);
    Program program;
    QVERIFY(program.open("a.jpg"));
    const QString copy = program.path("copy.jpg");
    CBackgroundSaver &saver = CBackgroundSaver::instance();
    connect(
        &saver, &CBackgroundSaver::backgroundProcessingStarted, &program.window,
        [] { signalSavers(SIGSTOP); }, Qt::SingleShotConnection);
    const auto ended = qScopeGuard([] { signalSavers(SIGKILL); });
    answerSaveDialogs(copy);
    program.action("actionSave_As")->trigger();
    QVERIFY(program.open("b.jpg"));
    QVERIFY(program.rotate());
    onModalDialog([&](QDialog &dialog) {
        onModalDialog([&](QDialog &quality) {
            onModalDialog([&](QDialog &question) {
                if (isCompleteByThen) {
                    signalSavers(SIGCONT);
                    QVERIFY(isSaved(copy));
                    saver.closeDaemon();
                }
                question.findChild<QAbstractButton *>("yesButton")->click();
            });
            quality.accept();
        });
        dialog.findChild<QLineEdit *>("fileNameEdit")->setText(copy);
        dialog.accept();
    });
    program.action("actionSave_As")->trigger();
    signalSavers(SIGCONT);
    QVERIFY(isSaved(copy));
    QCOMPARE(QImageReader(copy).size(), QSize(400, 600));
}

// As after "Save", "Next" and "Previous" in a hurry.
void TestMainWindow::newestFileIsShown()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.window.openFromOutside({program.path("b.jpg")});
    QThread::msleep(500); // it is read by now, but not yet shown
    Juv::ImageStatus status;
    QVERIFY(Juv::SavePixelDataWithExifDeduceFormat(*TestPictures::gradient({400, 600}), nullptr,
                                                   program.path("b.jpg").toStdString(), {},
                                                   &status));
    QVERIFY(program.isReady("b.jpg"));
    QCOMPARE(program.engine.originalImageSize(), QSize(400, 600));
}

void TestMainWindow::newestCopyIsShown_data()
{
    QTest::addColumn<bool>("isThereBefore");
    QTest::newRow("written anew") << true; // and the next picture
    QTest::newRow("written for the first time") << false;
}

void TestMainWindow::newestCopyIsShown()
{
    QFETCH(bool, isThereBefore);
    Program program;
    const QString copy = program.path("copy.jpg");
    QVERIFY(!isThereBefore || QFile::copy(program.path("a.jpg"), copy));
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    connect(&CBackgroundSaver::instance(), &CBackgroundSaver::backgroundProcessingStarted,
            &program.window, [] { signalSavers(SIGSTOP); });
    const auto goesOn = qScopeGuard([] { signalSavers(SIGCONT); });
    onModalDialog([&](QDialog &dialog) {
        const auto takeQuality = [] { answerModalDialog("okButton"); };
        if (isThereBefore) {
            onModalDialog([=](QDialog &question) {
                takeQuality();
                dynamic_cast<QMessageBox &>(question).button(QMessageBox::Yes)->click();
            });
        } else {
            takeQuality();
        }
        dialog.findChild<QLineEdit *>("fileNameEdit")->setText(copy);
        dialog.accept();
    });
    program.action("actionSave_As")->trigger();
    program.window.openFromOutside({copy});
    QTest::qWait(500); // it is read by now
    signalSavers(SIGCONT);
    QVERIFY(program.isReady("copy.jpg"));
    QCOMPARE(program.engine.originalImageSize(), QSize(400, 600));
}

void TestMainWindow::nextPictureWhileOneIsSaved_data()
{
    QTest::addColumn<bool>("fails");
    QTest::newRow("saved") << false;
    QTest::newRow("not saved") << true;
}

// No question is asked, and the picture that could not be saved stays.
void TestMainWindow::nextPictureWhileOneIsSaved()
{
    QFETCH(bool, fails);
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    onModalDialog([&](QDialog &quality) {
        if (fails) // as a file can't replace a folder
            QVERIFY(QFile::remove(program.path("a.jpg")) && QDir().mkdir(program.path("a.jpg")));
        quality.accept();
    });
    QAction *save = program.action("action_Save");
    save->trigger();
    QVERIFY(!save->isEnabled());

    bool isReported = false;
    if (fails)
        onModalDialog([&](QDialog &message) {
            isReported = true;
            message.accept();
        });
    program.window.openFromOutside({program.path("b.jpg")});
    QVERIFY(program.isReady(fails ? "a.jpg" : "b.jpg"));
    QCOMPARE(isReported, fails);
    QCOMPARE(save->isEnabled(), fails);
}

void TestMainWindow::savingFailsWhileTheNextPictureIsChosen()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    onModalDialog([&](QDialog &quality) {
        QVERIFY(QFile::remove(program.path("a.jpg")) && QDir().mkdir(program.path("a.jpg")));
        quality.accept();
    });
    QAction *save = program.action("action_Save");
    save->trigger();
    connect(&program.engine, &IProcessEngine::fileNotSaved, &program.window,
            [] { answerModalDialog("mbSipleButton"); });
    bool asked = false;
    // The window got this first, and its message is closed by now.
    connect(&program.engine, &IProcessEngine::fileSaveCompleted, &program.window, [&] {
        auto &chooser = dynamic_cast<QDialog &>(*QApplication::activeModalWidget());
        chooser.findChild<QLineEdit *>("fileNameEdit")->setText(program.path("b.jpg"));
        chooser.accept();
        onModalDialog([&](QDialog &question) {
            asked = true;
            question.reject();
        });
    });
    program.action("action_Open")->trigger();
    QVERIFY(asked);
    QVERIFY(program.isReady("a.jpg"));
}

void TestMainWindow::newerFilesAreNotOverwrittenUnasked_data()
{
    QTest::addColumn<bool>("isLate"); // the other program, which writes during the save
    QTest::addColumn<QString>("answer");
    QTest::addColumn<bool>("overwritten");
    QTest::addColumn<bool>("copied");
    for (const bool isLate : {false, true}) {
        const auto newRow = [=](const char *name) -> QTestData & {
            return QTest::addRow("%s%s", name, isLate ? ", late" : "") << isLate;
        };
        newRow("overwrite") << "overwriteButton" << true << false;
        newRow("copy") << "copyButton" << false << true;
        newRow("cancel") << "cancelButton" << false << false;
    }
}

void TestMainWindow::newerFilesAreNotOverwrittenUnasked()
{
    QFETCH(bool, isLate);
    QFETCH(QString, answer);
    QFETCH(bool, overwritten);
    QFETCH(bool, copied);
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    QByteArray newer;
    bool asked = false;
    const auto changeFile = [&] {
        TestPictures::writeTags(program.path("a.jpg"), {{"Iptc.Application2.City", "Graz"}});
        newer = TestPictures::read(program.path("a.jpg"));
        onModalDialog([&](QDialog &dialog) {
            asked = true;
            if (copied)
                answerSaveDialogs(program.path("copy.jpg"));
            else if (overwritten)
                answerModalDialog("okButton"); // the quality
            dialog.findChild<QAbstractButton *>(answer)->click();
        });
    };
    if (isLate)
        onModalDialog([&](QDialog &quality) {
            changeFile();
            quality.accept();
        });
    else
        changeFile();
    program.action("action_Save")->trigger();
    QVERIFY(
        QTest::qWaitFor([&] { return asked && !program.engine.isProcessingActive(); }, kPatience));
    if (copied)
        QVERIFY(isSaved(program.path("copy.jpg")));
    QCOMPARE(TestPictures::read(program.path("a.jpg")) != newer, overwritten);
}

void TestMainWindow::filmsAreNotLostUnasked()
{
    Program program;
    const QByteArray film = QByteArray("\0\0\0\x18", 4) + "ftypmp42";
    TestPictures::write(program.path("a.jpg"), TestPictures::read(program.path("a.jpg")) + film);
    QVERIFY(program.open("a.jpg"));
    for (const bool hasFilm : {true, false}) { // the second time it is gone
        QVERIFY(program.rotate());
        bool asked = false;
        onModalDialog([&](QDialog &dialog) {
            auto *const overwrite = dialog.findChild<QAbstractButton *>("overwriteButton");
            asked = overwrite;
            if (!overwrite)
                return dialog.accept(); // the quality
            answerModalDialog("okButton");
            overwrite->click();
        });
        program.action("action_Save")->trigger();
        QTRY_VERIFY_WITH_TIMEOUT(!program.engine.isProcessingActive(), kPatience);
        QCOMPARE(asked, hasFilm);
    }
    QVERIFY(!TestPictures::read(program.path("a.jpg")).contains(film));
}

void TestMainWindow::interruptedSavesAreOffered()
{
    Program program;
    const QString folder = JUV_NAMESPACE::CStorageLocation::unfinishedSavesPath();
    const QByteArray whole = TestPictures::read(program.path("a.jpg"));
    QVERIFY(QDir().mkpath(folder + "/1"));
    TestPictures::write(folder + "/1/a.jpg", whole);
    QVERIFY(QFile::link(program.path("a.jpg"), folder + "/1/saved as"));
    TestPictures::write(program.path("a.jpg"), whole.left(1000));

    answerModalDialog("putBackButton");
    QVERIFY(program.open("a.jpg"));
    QCOMPARE(TestPictures::read(program.path("a.jpg")), whole);
    QVERIFY(QDir(folder).isEmpty());
}

void TestMainWindow::filesBeingSavedAreNotOffered()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QDir folder(JUV_NAMESPACE::CStorageLocation::unfinishedSavesPath());
    QVERIFY(folder.mkpath("1"));
    TestPictures::write(folder.filePath("1/lost.jpg"), "older");
    QVERIFY(QFile::link(program.path("lost.jpg"), folder.filePath("1/saved as")));
    const auto end = qScopeGuard([&] { folder.removeRecursively(); });

    int offers = 0;
    QTimer user;
    connect(&user, &QTimer::timeout, &user, [&] {
        auto *const dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (dialog && dialog->findChild<QWidget *>("laterButton")) {
            ++offers;
            dialog->reject();
        } else if (dialog) {
            if (auto *const name = dialog->findChild<QLineEdit *>("fileNameEdit"))
                name->setText(program.path("lost.jpg"));
            dialog->accept();
        }
    });
    user.start(1);
    program.action("actionSave_As")->trigger();
    QCOMPARE(offers, 1); // before the save began
    QVERIFY(isSaved(program.path("lost.jpg")));
}

// It is opened while the user is asked about the changes, before quitting.
void TestMainWindow::anotherPictureKeepsTheWindowOpen()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    onModalDialog([&](QDialog &question) { // only once
        program.window.openFromOutside({program.path("b.jpg")});
        question.findChild<QAbstractButton *>("discardButton")->click();
    });
    QVERIFY(!program.window.close());
    QVERIFY(program.isReady("b.jpg"));

    // The answer doesn't count for later changes.
    QVERIFY(program.rotate());
    bool warned = false;
    onModalDialog([&](QDialog &question) {
        program.window.openFromOutside({program.path("a.jpg"), program.path("b.jpg")});
        onModalDialog([&](QDialog &warning) {
            warning.accept();
            warned = true;
        });
        question.findChild<QAbstractButton *>("discardButton")->click();
    });
    QVERIFY(!program.window.close());
    QTRY_VERIFY_WITH_TIMEOUT(warned, kPatience);
    answerModalDialog("cancelButton");
    QVERIFY(!program.window.close());
}

void TestMainWindow::anotherPictureReplacesTheOneThatLoads()
{
    Program program;
    for (const char *name : {"c.jpg", "d.jpg", "e.jpg"})
        QVERIFY(QFile::copy(program.path("a.jpg"), program.path(name)));
    QVERIFY(program.open("a.jpg"));
    QAction *next = program.action("actionSwitchToNextFile");
    QTRY_VERIFY_WITH_TIMEOUT(next->isEnabled(), kPatience);
    QVERIFY(program.rotate());
    answerModalDialog("discardButton"); // once
    for (int i = 0; i < 3; ++i)
        next->trigger();
    QVERIFY(program.window.windowTitle().endsWith("a.jpg"));
    QVERIFY(!program.action("actionUndo")->isEnabled()); // what is changed now would be lost
    QVERIFY(program.isReady("d.jpg"));
}

void TestMainWindow::silentShareHoldsUpNoOtherPicture()
{
    ONLY_WITH_SHARE(TestMainWindow)
    Program program;
    const QString path = qEnvironmentVariable(kShare) + "/far.jpg";
    QVERIFY(QFile::copy(program.path("a.jpg"), path));
    QVERIFY(program.open("a.jpg"));
    const SilentShare share;
    for (int i = 0; i < 3; ++i)
        program.window.openFromOutside({path});
    QTest::qWait(500);
    QVERIFY(program.window.windowTitle().endsWith("a.jpg"));
    program.window.openFromOutside({program.path("b.jpg")});
    QVERIFY(program.isReady("b.jpg"));
}

void TestMainWindow::escapeKeepsThePresentPicture()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    QVERIFY(program.rotate());
    answerModalDialog("discardButton");
    program.window.openFromOutside({program.path("b.jpg")});
    QVERIFY(!program.action("actionSave_As")->isEnabled());
    // At once: if events were handled first, the picture could be loaded before the key press.
    QApplication::setActiveWindow(&program.window);
    QTest::keyClick(&program.window, Qt::Key_Escape);
    QVERIFY(program.action("actionSave_As")->isEnabled());
    QVERIFY(program.action("actionUndo")->isEnabled());
    QVERIFY(program.isReady("a.jpg"));

    // The cancelled picture isn't opened later.
    const QSignalSpy opened(&program.engine, &IProcessEngine::fileOpenCompleted);
    answerModalDialog("discardButton");
    program.window.openFromOutside({program.path("b.jpg")});
    QVERIFY(program.isReady("b.jpg"));
    QCOMPARE(opened.count(), 1);

    // Nor is the user asked again when the program ends before the other picture is loaded.
    QVERIFY(program.rotate());
    answerModalDialog("discardButton");
    program.window.openFromOutside({program.path("a.jpg")});
    QVERIFY(program.close());
}

void TestMainWindow::secondStart_data()
{
    QTest::addColumn<QStringList>("names");
    QTest::addColumn<QString>("answer");
    QTest::addColumn<QString>("title");
    QTest::newRow("nothing") << QStringList{} << QString() << "a.jpg";
    QTest::newRow("a picture") << QStringList{"b.jpg"} << "discardButton"
                               << "b.jpg";
    QTest::newRow("a folder, refused") << QStringList{"."} << "cancelButton"
                                       << "a.jpg";
    QTest::newRow("a folder") << QStringList{"."} << "discardButton"
                              << "Juv Orthane 5";
    QTest::newRow("two pictures") << QStringList{"a.jpg", "b.jpg"} << "mbSipleButton"
                                  << "a.jpg";
}

// Once at any time, and once while a dialog is open.
void TestMainWindow::secondStart()
{
    QFETCH(QStringList, names);
    QFETCH(QString, answer);
    QFETCH(QString, title);
    for (const bool hasDialog : {false, true}) {
        Program program;
        QVERIFY(program.open("a.jpg"));
        QVERIFY(program.rotate());
        QStringList paths;
        for (const QString &name : names)
            paths.append(program.path(name));

        bool answered = answer.isEmpty();
        const auto expectQuestion = [&] {
            onModalDialog([&](QDialog &dialog) {
                answered = true;
                dialog.findChild<QAbstractButton *>(answer)->click();
            });
        };
        if (hasDialog) {
            QDialog dialog(&program.window);
            QTimer::singleShot(0, &dialog, [&] {
                program.window.showMinimized();
                program.window.openFromOutside(paths);
                dialog.accept();
            });
            dialog.exec();
            QVERIFY(!program.window.isMinimized()); // so that the user sees what it waits for
        }
        if (!answered)
            expectQuestion();
        if (!hasDialog)
            program.window.openFromOutside(paths);
        QTRY_VERIFY_WITH_TIMEOUT(answered && program.window.windowTitle().endsWith(title),
                                 kPatience);
        QVERIFY(title != "a.jpg" || program.isReady(title));
    }
}

void TestMainWindow::missingMemoryIsReported()
{
    Program program;
    QVERIFY(program.open("a.jpg"));
    int messages = 0;
    const auto expectMessage = [&] {
        onModalDialog([&](QDialog &dialog) {
            ++messages;
            dialog.accept();
        });
    };
    expectMessage();
    for (int i = 0; i < 2; ++i) // each preview reports it, the user is notified once
        emit program.engine.outOfProcessingMemory();
    QCOMPARE(messages, 1);
    QVERIFY(program.isReady("a.jpg"));

    // A picture that can't be shown at all is closed.
    connect(&program.engine, &IProcessEngine::fileOpenCompleted, &program.window, [&] {
        program.engine.deleteJob();
        emit program.engine.outOfProcessingMemory();
    });
    expectMessage();
    program.window.openFromOutside({program.path("b.jpg")});
    QTRY_VERIFY_WITH_TIMEOUT(messages == 2 && program.window.windowTitle() == "Juv Orthane 5",
                             kPatience);
}

void TestMainWindow::reasonOfAFailedSaveIsShown()
{
    using enum Juv::ImageStatusCode;
    Program program;
    QVERIFY(program.open("a.jpg"));
    for (const auto &[reason, text] : {std::pair(DiskFull, "no more space"),
                                       {TooLarge, "not enough memory"},
                                       {CannotWrite, "could not be saved"}}) {
        QString shown;
        onModalDialog([&](QDialog &dialog) {
            shown = dialog.findChild<QLabel *>("textLabel")->text();
            dialog.accept();
        });
        emit program.engine.fileNotSaved(program.path("a.jpg"), reason);
        emit program.engine.fileSaveCompleted(false);
        QVERIFY2(shown.contains(text), qPrintable(shown));
    }

    // There is one message about a silent share. It closes by itself when the share has answered.
    const auto saveHangs = [&] {
        emit program.engine.fileNotSaved(program.path("a.jpg"), Unanswered);
        emit program.engine.fileSaveCompleted(false);
    };
    bool isShownAgain = false;
    const auto expectNoBox = [&](const auto &save) {
        QTimer anotherBox; // events are only handled when there is one
        connect(&anotherBox, &QTimer::timeout, &anotherBox, [&] {
            isShownAgain = true;
            QApplication::activeModalWidget()->close();
        });
        anotherBox.start();
        save();
    };
    onModalDialog([&](QDialog &) {
        expectNoBox([&] {
            saveHangs();
            emit program.engine.fileWritten(program.path("a.jpg"), {});
            emit program.engine.fileSaveCompleted(true);
        });
    });
    saveHangs();
    QVERIFY(!isShownAgain);

    // When it fails after all, that is told once the first box has gone.
    QString told;
    onModalDialog([&](QDialog &waiting) {
        connect(&waiting, &QDialog::finished, &program.window, [&] {
            onModalDialog([&](QDialog &dialog) {
                told = dialog.findChild<QLabel *>("textLabel")->text();
                dialog.accept();
            });
        });
        expectNoBox([&] {
            emit program.engine.fileNotSaved(program.path("a.jpg"), CannotWrite);
            emit program.engine.fileSaveCompleted(false);
        });
    });
    saveHangs();
    QVERIFY(!isShownAgain);
    QTRY_VERIFY_WITH_TIMEOUT(told.contains("could not be saved"), kPatience);
}

void TestMainWindow::endBeforeTheWindowShows()
{
    Program files;
    CProcessEngine engine;
    CCorrectionModuleHost corrections(&engine, nullptr);
    CMainWindow window(engine, corrections, ApplicationMode::Lightroom);
    QCoreApplication::postEvent(qApp, new QEvent(QEvent::Quit));
    window.openFile(files.path("a.jpg"));
    QVERIFY(window.isHidden());
}

void TestMainWindow::hostsAskForSavingUnasked()
{
    Program files;
    CProcessEngine engine;
    CCorrectionModuleHost corrections(&engine, nullptr);
    CMainWindow window(engine, corrections, ApplicationMode::Lightroom);
    QVERIFY(window.openFile(files.path("a.jpg")));
    QVERIFY(window.isVisible());
    QTRY_VERIFY_WITH_TIMEOUT(engine.isPictureLoaded() && !engine.isProcessingActive(), kPatience);
    window.findChild<QAction *>("actionRotate_Left")->trigger();
    const QAction *save = window.findChild<QAction *>("action_Save");
    QTRY_VERIFY_WITH_TIMEOUT(save->isEnabled() && !engine.isProcessingActive(), kPatience);

    window.setSavingUnasked(true);
    bool asked = false;
    onModalDialog([&](QDialog &dialog) {
        asked = true;
        dialog.reject();
    });
    window.findChild<QAbstractButton *>("cancelButton")->click();
    QVERIFY(asked); // "Cancel" doesn't mean saving
    QVERIFY(!window.isImageSaved());

    // It is still what the host wants.
    QVERIFY(window.close());
    QVERIFY(window.isImageSaved());
}

void TestMainWindow::changesForAHostThatIsGone()
{
    Program files;
    CProcessEngine engine;
    CCorrectionModuleHost corrections(&engine, nullptr);
    JUV_NAMESPACE::PhotoshopDataStructure host;
    CMainWindow window(engine, corrections, ApplicationMode::Photoshop, &host);
    QVERIFY(window.openPhotoshopImage(CJuvImageWrapper::createFromFile(
        files.path("a.jpg"), {}, CJuvImageWrapper::LoadKind::Full, Juv::FileFormat::kJpeg)));
    const QAction *save = window.findChild<QAction *>("action_Save");
    const auto isIdle = [&] { return engine.isPictureLoaded() && !engine.isProcessingActive(); };
    QTRY_VERIFY_WITH_TIMEOUT(isIdle(), kPatience);
    window.findChild<QAction *>("actionRotate_Left")->trigger();
    QTRY_VERIFY_WITH_TIMEOUT(save->isEnabled() && isIdle(), kPatience);

    onModalDialog([](QDialog &question) {
        answerModalDialog("noButton"); // not to a file, either
        question.findChild<QAbstractButton *>("saveButton")->click();
    });
    QVERIFY(window.close());
    QVERIFY(!window.isImageSaved());
}

void TestMainWindow::drops_data()
{
    QTest::addColumn<QStringList>("names");
    QTest::addColumn<bool>("accepted");
    QTest::addColumn<QString>("title");
    QTest::addColumn<QString>("message");
    // The drag looks at pictures alone, the drop at everything.
    QTest::newRow("a picture among others") << QStringList{"b.jpg", "notes.txt"} << true << "a.jpg"
                                            << "this file type is not supported";
    QTest::newRow("a picture") << QStringList{"b.jpg"} << true << "b.jpg" << QString();
    QTest::newRow("a folder") << QStringList{"."} << true << "Juv Orthane 5" << QString();
    QTest::newRow("two pictures") << QStringList{"a.jpg", "b.jpg"} << false << "a.jpg" << QString();
    QTest::newRow("no picture") << QStringList{"notes.txt"} << false << "a.jpg" << QString();
    // Whether it can be opened is known only after the drop.
    QTest::newRow("in a network that is gone")
        << QStringList{"none://server/b.jpg"} << true << "a.jpg"
        << "could not be found";
}

void TestMainWindow::drops()
{
    QFETCH(QStringList, names);
    QFETCH(QString, title);
    Program program;
    TestPictures::write(program.path("notes.txt"), "notes");
    QVERIFY(program.open("a.jpg"));

    QMimeData data;
    QList<QUrl> urls;
    for (const QString &name : names)
        urls.append(name.contains("//") ? QUrl(name) : QUrl::fromLocalFile(program.path(name)));
    data.setUrls(urls);
    QDragEnterEvent drag({5, 5}, Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(&program.window, &drag);
    QTEST(drag.isAccepted(), "accepted");

    QFETCH(QString, message);
    QString shown;
    if (!message.isEmpty())
        onModalDialog([&](QDialog &dialog) {
            shown = dialog.findChild<QLabel *>("textLabel")->text();
            dialog.accept();
        });
    QDropEvent drop({5, 5}, Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(&program.window, &drop);
    QTRY_VERIFY_WITH_TIMEOUT(
        shown.contains(message) && program.window.windowTitle().endsWith(title), kPatience);
}

TEST_CLASS(TestMainWindow)
#include "tst_mainwindow.moc"

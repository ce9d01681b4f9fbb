#include "kit/filefilters.h"
#include "kit/nativedialogs.h"
#include "modaldialog.h"
#include "support/testsuite.h"
#include "support/withshare.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QFile>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QLineEdit>
#include <QPushButton>
#include <QScopeGuard>
#include <QSettings>
#include <QTemporaryDir>

using namespace JUV_NAMESPACE;

class TestNativeDialogs : public QObject
{
    Q_OBJECT

private slots:
    void filters_data();
    void filters();
    void savingAddsTheSuffixAndAsksBeforeReplacing();
    void typedSuffixChoosesTheFormat();
    void nameFollowsTheType_data();
    void nameFollowsTheType();
    void namesWithQuotes_data();
    void namesWithQuotes();
    void proposedPaths_data();
    void proposedPaths();
    void folderBrowserPicksTheFolderShown();
    void silentSharesAreAvoided();
};

void TestNativeDialogs::filters_data()
{
    QTest::addColumn<QString>("filter");
    QTest::addColumn<QString>("withCapitals");
    QTest::addColumn<QString>("saved");
    const QString jpeg = "JPEG (*.jpg *.jpeg)";
    QTest::newRow("plain") << jpeg << "JPEG (*.jpg *.jpeg *.JPG *.JPEG)"
                           << "a.tif.jpg";
    QTest::newRow("complete") << "(*.tif *.TIF)"
                              << "(*.tif *.TIF)"
                              << "a.tif";
    QTest::newRow("other case") << "(*.TIF)"
                                << "(*.TIF)"
                                << "a.tif";
    QTest::newRow("all files") << "All (*)"
                               << "All (*)"
                               << "a.tif";
}

void TestNativeDialogs::filters()
{
    QFETCH(QString, filter);
    QTEST(FileFilters::withCapitals(filter), "withCapitals");
    QTEST(FileFilters::withSuffix("a.tif", filter), "saved");
}

void TestNativeDialogs::savingAddsTheSuffixAndAsksBeforeReplacing()
{
    const QTemporaryDir folder;
    QVERIFY(QFile(folder.filePath("old.jpg")).open(QIODevice::WriteOnly));
    QStringList shown;
    const auto choose = [&shown](const QString &name, auto next) {
        onModalDialog([&shown, name, next](QDialog &dialog) {
            auto &chooser = dynamic_cast<QFileDialog &>(dialog);
            chooser.selectNameFilter(chooser.nameFilters().value(1));
            chooser.findChild<QLineEdit *>()->setText(name);
            shown += name;
            next();
            QMetaObject::invokeMethod(&dialog, "accept");
        });
    };
    // "old" becomes "old.jpg", which exists and is not to be replaced: the chooser opens again.
    choose("old", [&] {
        onModalDialog([&](QDialog &question) {
            choose("new", [] {});
            question.reject();
        });
    });
    QString filter = "TIFF (*.tif)";
    const QString file = Singleton<CNativeDialogs>::instance().getSaveFileName(
        nullptr, "Save", folder.path(), "TIFF (*.tif);;JPEG (*.jpg)", &filter);
    QCOMPARE(shown, QStringList({"old", "new"}));
    QCOMPARE(file, folder.filePath("new.jpg"));
    QCOMPARE(filter, "JPEG (*.jpg)");
}

void TestNativeDialogs::typedSuffixChoosesTheFormat()
{
    const QTemporaryDir folder;
    onModalDialog([&folder](QDialog &dialog) {
        dynamic_cast<QFileDialog &>(dialog).selectFile(folder.filePath("two.tif"));
        QMetaObject::invokeMethod(&dialog, "accept");
    });
    QString filter = "JPEG (*.jpg)";
    const QString file = Singleton<CNativeDialogs>::instance().getSaveFileName(
        nullptr, "Save", folder.path(), "TIFF (*.tif);;JPEG (*.jpg)", &filter);
    QCOMPARE(file, folder.filePath("two.tif"));
    QCOMPARE(filter, "TIFF (*.tif)");
}

void TestNativeDialogs::nameFollowsTheType_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("saved");
    QTest::newRow("other type") << "house.a.JPG"
                                << "house.a.tif";
    QTest::newRow("dots") << "2024.12.24 house"
                          << "2024.12.24 house.tif";
    QTest::newRow("quotes") << "\"A\" and \"B\".jpg"
                            << "\"A\" and \"B\".tif";
    QTest::newRow("of a file in another folder") << "trip/a.jpg"
                                                 << "a.tif";
}

void TestNativeDialogs::nameFollowsTheType()
{
    QFETCH(QString, name);
    const QTemporaryDir folder;
    QVERIFY(QDir(folder.path()).mkdir("trip"));
    QVERIFY(QFile(folder.filePath("trip/a.jpg")).open(QIODevice::WriteOnly));
    onModalDialog([&name](QDialog &dialog) {
        auto *const field = dialog.findChild<QLineEdit *>();
        field->setText(name);
        emit field->textEdited(name); // selects the file
        auto *const types = dialog.findChild<QComboBox *>("fileTypeCombo");
        types->setFocus();
        QTest::keyClick(types, Qt::Key_Down);
        const QString chosen = dynamic_cast<QFileDialog &>(dialog).selectedFiles().value(0);
        QMetaObject::invokeMethod(&dialog, QFile::exists(chosen) ? "reject" : "accept");
    });
    const QString file = Singleton<CNativeDialogs>::instance().getSaveFileName(
        nullptr, "Save", folder.path(), "JPEG (*.jpg);;TIFF (*.tif)");
    QTEST(QFileInfo(file).fileName(), "saved");
}

void TestNativeDialogs::namesWithQuotes_data()
{
    QTest::addColumn<QString>("typed");
    QTest::addColumn<QString>("name");
    QTest::newRow("one") << "Haus 12\" Rohr.jpg"
                         << "Haus 12\" Rohr.jpg";
    QTest::newRow("several") << "\"A\" and \"B\""
                             << "\"A\" and \"B\".jpg";
    QTest::newRow("at the end") << "12\""
                                << "12\".jpg";
}

void TestNativeDialogs::namesWithQuotes()
{
    QFETCH(QString, name);
    const QTemporaryDir folder;
    const auto type = [](const QString &text, QDialogButtonBox::StandardButton button) {
        onModalDialog([=](QDialog &dialog) {
            dialog.findChild<QLineEdit *>()->setText(text);
            dialog.findChild<QDialogButtonBox *>()->button(button)->click();
            if (dialog.isVisible())
                dialog.reject();
        });
    };
    auto &dialogs = Singleton<CNativeDialogs>::instance();
    QFETCH(QString, typed);
    type(typed, QDialogButtonBox::Save);
    const QString path = dialogs.getSaveFileName(nullptr, "Save", folder.path(), "JPEG (*.jpg)");
    QCOMPARE(path, folder.filePath(name));

    QVERIFY(QFile(path).open(QIODevice::WriteOnly));
    type(name, QDialogButtonBox::Open);
    QCOMPARE(dialogs.getOpenFileName(nullptr, "Open", folder.path(), "JPEG (*.jpg)"), path);
}

void TestNativeDialogs::proposedPaths_data()
{
    QTest::addColumn<bool>("isSaving");
    QTest::newRow("open") << false;
    QTest::newRow("save") << true;
}

/// The one that the field shows counts, not one that it showed before.
void TestNativeDialogs::proposedPaths()
{
    QFETCH(bool, isSaving);
    const QTemporaryDir folder;
    QVERIFY(QDir(folder.path()).mkdir("trip"));
    for (const char *name : {"trip/a.jpg", "trip/b.jpg"})
        QVERIFY(QFile(folder.filePath(name)).open(QIODevice::WriteOnly));
    QString shown;
    onModalDialog([&](QDialog &dialog) {
        const auto close = qScopeGuard([&] {
            if (dialog.isVisible())
                dialog.reject();
        });
        auto *field = dialog.findChild<QLineEdit *>("fileNameEdit");
        QTRY_VERIFY(field->hasFocus());
        auto *files = dialog.findChild<QFileSystemModel *>();
        const QModelIndex trip = files->index(folder.filePath("trip"));
        files->fetchMore(trip);
        QTRY_COMPARE(files->rowCount(trip), 2);

        // No event from here on: without a window system, the list of proposals takes the focus.
        field->clear();
        QTest::keyClicks(field, folder.filePath("trip/"));
        QWidget *const proposals = QApplication::activePopupWidget();
        QVERIFY(proposals);
        QTest::keyClick(proposals, Qt::Key_Down);
        QTest::keyClick(proposals, Qt::Key_Down);
        shown = dynamic_cast<QFileDialog &>(dialog).directory().absoluteFilePath(field->text());
        if (isSaving)
            onModalDialog([](QDialog &replacing) {
                replacing.findChild<QDialogButtonBox *>()->button(QDialogButtonBox::Yes)->click();
            });
        QTest::keyClick(proposals, Qt::Key_Return);
    });
    auto &dialogs = Singleton<CNativeDialogs>::instance();
    const QString chosen =
        isSaving ? dialogs.getSaveFileName(nullptr, "Save", folder.path(), "JPEG (*.jpg)")
                 : dialogs.getOpenFileName(nullptr, "Open", folder.path(), "JPEG (*.jpg)");
    QCOMPARE(chosen, shown);
    QCOMPARE(QFileInfo(chosen).path(), folder.filePath("trip"));
}

void TestNativeDialogs::folderBrowserPicksTheFolderShown()
{
    const QTemporaryDir folder;
    QVERIFY(QFile(folder.filePath("a.jpg")).open(QIODevice::WriteOnly));
    QVERIFY(QDir(folder.path()).mkdir("trip"));
    const auto chosenWith = [&folder](const QString &selected) {
        onModalDialog([selected](QDialog &dialog) {
            auto &chooser = dynamic_cast<QFileDialog &>(dialog);
            chooser.selectFile(selected);
            QMetaObject::invokeMethod(&dialog, "accept"); // as a double click on the file does
            QVERIFY(dialog.isVisible());
            for (auto *button : dialog.findChildren<QAbstractButton *>()) {
                if (button->text() == "Select Folder")
                    button->click();
            }
        });
        return Singleton<CNativeDialogs>::instance().getFileBrowserDirectory(
            nullptr, "Open", folder.path(), "*.jpg");
    };
    QCOMPARE(chosenWith("a.jpg"), folder.path());
    QCOMPARE(chosenWith("trip"), folder.filePath("trip"));
}

/// Qt's chooser first looks at the folder where it was used last, also by other programs.
void TestNativeDialogs::silentSharesAreAvoided()
{
    ONLY_WITH_SHARE(TestNativeDialogs)
    const QString key = "FileDialog/lastVisited";
    const QVariant last = QUrl::fromLocalFile(qEnvironmentVariable(kShare)).toString();
    QSettings(QSettings::UserScope, "QtProject").setValue(key, last);
    const SilentShare share;
    QString folder;
    onModalDialog([&folder](QDialog &dialog) {
        folder = dynamic_cast<QFileDialog &>(dialog).directory().path();
        QTest::keyClicks(dialog.findChild<QLineEdit *>("fileNameEdit"), "/");
        QTRY_VERIFY(QApplication::activePopupWidget()); // proposes names
        dialog.reject();
    });
    Singleton<CNativeDialogs>::instance().getOpenFileName(nullptr, {}, {}, "JPEG (*.jpg)");
    QCOMPARE(folder, QDir::homePath());
    QVERIFY(!QApplication::activePopupWidget());
    QCOMPARE(QSettings(QSettings::UserScope, "QtProject").value(key), last);
}

TEST_CLASS(TestNativeDialogs)
#include "tst_nativedialogs.moc"

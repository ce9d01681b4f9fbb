#include "kit/aboutdlg.h"
#include "kit/errstrings.h"
#include "kit/hostwarningdlg.h"
#include "modaldialog.h"
#include "support/testsuite.h"
#include "utils/languagemanager.h"
#include "utils/settings.h"

#include <QDir>
#include <QFile>
#include <QLabel>
#include <QMessageBox>
#include <QPointer>
#include <QTextBrowser>

using JUV_NAMESPACE::CLanguageManager;
using JUV_NAMESPACE::CSettings;

/// The dialogs that stand alone: host warning, about box and last messages.
class TestDialogs : public QObject
{
    Q_OBJECT

private slots:
    void hostWarningTellsWhetherToQuit_data();
    void hostWarningTellsWhetherToQuit();
    void aboutBoxShowsAllLicences();
    void aboutBoxLinksToTheWebSite();
    void aboutBoxClosesWhenTheUserLeavesIt();
    void aboutBoxCanBeWaitedFor();
    void openDialogsFollowTheLanguage();
    void lastMessagesShow();
};

void TestDialogs::hostWarningTellsWhetherToQuit_data()
{
    QTest::addColumn<QString>("button");
    QTest::addColumn<bool>("quit");
    QTest::newRow("quit") << "quitButton" << true;
    QTest::newRow("try") << "tryButton" << false;
    QTest::newRow("escape") << "" << false;
}

void TestDialogs::hostWarningTellsWhetherToQuit()
{
    QFETCH(QString, button);
    CHostWarningDlg dialog;
    answerModalDialog(button);
    QCOMPARE(dialog.exec(), 0);
    QTEST(dialog.hasUserChosenToQuit(), "quit");
}

void TestDialogs::aboutBoxShowsAllLicences()
{
    const QDir folder(QCoreApplication::applicationDirPath() + "/Licenses");
    QFile file(folder.filePath("zz test.txt"));
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write("by <name of author>");
    file.close();

    QPointer<CAboutDlg> dialog = CAboutDlg::showOver(nullptr);
    const auto *text = dialog->findChild<QTextBrowser *>();
    QVERIFY(text->toPlainText().contains("Juv Orthane 5"));
    QTRY_VERIFY(text->toPlainText().contains("by <name of author>"));
    file.remove();
    dialog->close();
    QTRY_VERIFY(!dialog);

    delete new CAboutDlg; // while it still reads
}

void TestDialogs::aboutBoxLinksToTheWebSite()
{
    const auto link = [] { return CAboutDlg().findChild<QLabel *>("lbVisitJuvHomePage")->text(); };
    QVERIFY(link().isEmpty());
    CSettings().setValue("websiteRoot", "https://www.juvlabs.example");
    const QString text = link();
    CSettings().remove("websiteRoot");
    QVERIFY2(text.contains("\"https://www.juvlabs.example/en/redirect/ot5/about\"") &&
                 text.contains(">www.juvlabs.example<"),
             qPrintable(text));
}

void TestDialogs::aboutBoxClosesWhenTheUserLeavesIt()
{
    QPointer<CAboutDlg> dialog = CAboutDlg::showOver(nullptr);
    QVERIFY(QTest::qWaitForWindowActive(dialog));
    QWidget other;
    other.show();
    other.activateWindow();
    QTRY_VERIFY(!dialog);
}

void TestDialogs::aboutBoxCanBeWaitedFor()
{
    CAboutDlg dialog;
    answerModalDialog({});
    QCOMPARE(dialog.exec(), 0);
}

void TestDialogs::openDialogsFollowTheLanguage()
{
    auto &languages = CLanguageManager::instance();
    languages.loadLanguageForApp();
    const int english = languages.currentLanguageIndex();
    CHostWarningDlg dialog;
    dialog.show();
    const auto *text = dialog.findChild<QLabel *>("mainTextLabel");
    QCOMPARE(text->text(), "Your image cannot be modified with Juv Orthane 5.");
    QVERIFY(languages.changeLanguage(languages.getLanguageIndexFromID(1031)));
    QCoreApplication::processEvents();
    const QString german = text->text();
    languages.changeLanguage(english);
    QVERIFY2(german.startsWith("Das Bild"), qPrintable(german));
}

void TestDialogs::lastMessagesShow()
{
    JUV_NAMESPACE::CErrStrings messages;
    QString text;
    onModalDialog([&text](QDialog &dialog) {
        text = dynamic_cast<QMessageBox &>(dialog).text();
        dialog.reject();
    });
    messages.ShowSmallFreeSpaceDialog();
    QVERIFY2(text.contains('/') && !text.contains('%'), qPrintable(text));
}

TEST_CLASS(TestDialogs)
#include "tst_dialogs.moc"

#include "kit/messagebox.h"
#include "kit/nativedialogs.h"
#include "modaldialog.h"
#include "support/testsuite.h"
#include "utils/settings.h"

#include <QCheckBox>
#include <QLabel>

#include <functional>

using Ask = std::function<int()>;
Q_DECLARE_METATYPE(Ask)

class TestMessageBox : public QObject
{
    Q_OBJECT

private slots:
    void answers_data();
    void answers();
    void goesOnceAllIsSaved();
    void staysWhileSomethingIsAsked();
    void questionsShowAboveNotices();
    void choiceIsRememberedOnlyWithOk_data();
    void choiceIsRememberedOnlyWithOk();
    void growsWithItsText();
};

void TestMessageBox::answers_data()
{
    QTest::addColumn<Ask>("ask");
    QTest::addColumn<QString>("button");
    QTest::addColumn<int>("answer");

    const Ask yesNo = [] { return CMessageBox::yesNoMessage(nullptr, "?"); };
    const Ask okCancel = [] { return CMessageBox::okCancelRememberMessage(nullptr, "?"); };
    const Ask save = [] { return CMessageBox::saveDiscardCancelMessage(nullptr, "?"); };
    const Ask rotate = [] { return CMessageBox::rotateQuestion(nullptr, "?"); };
    const Ask quit = [] {
        return CMessageBox::backgroundProcessingCancelMessage(nullptr, "?", [] { return false; });
    };
    const Ask wait = [] { return CMessageBox::waitMessage(nullptr, "?", [] { return false; }); };
    const Ask overwrite = [] { return CMessageBox::overwriteMessage(nullptr, "?", true); };
    const Ask overwriteOnly = [] { return CMessageBox::overwriteMessage(nullptr, "?", false); };
    const Ask replace = [] { return JUV_NAMESPACE::CNativeDialogs::mayReplace(nullptr, "a.jpg"); };
    const Ask putBack = [] { return CMessageBox::putBackMessage(nullptr, "?"); };

    QTest::newRow("yes") << yesNo << "yesButton" << int(QMessageBox::Yes);
    QTest::newRow("no") << yesNo << "noButton" << int(QMessageBox::No);
    QTest::newRow("neither yes nor no") << yesNo << "" << int(QMessageBox::No);
    QTest::newRow("yes by key") << yesNo << "Enter" << int(QMessageBox::Yes);
    QTest::newRow("ok") << okCancel << "okButton" << int(QMessageBox::Ok);
    QTest::newRow("not ok") << okCancel << "" << int(QMessageBox::Cancel);
    QTest::newRow("ok by key") << okCancel << "Enter" << int(QMessageBox::Ok);
    QTest::newRow("save") << save << "saveButton" << int(QMessageBox::Save);
    QTest::newRow("don't save") << save << "discardButton" << int(QMessageBox::Discard);
    QTest::newRow("save closed") << save << "" << int(QMessageBox::Cancel);
    QTest::newRow("save by key") << save << "Enter" << int(QMessageBox::Save);
    QTest::newRow("rotate") << rotate << "rotateButton" << 1;
    QTest::newRow("don't rotate") << rotate << "cancelButton" << 0;
    QTest::newRow("quit") << quit << "quitWithoutSavingButton" << int(QMessageBox::Discard);
    QTest::newRow("don't quit") << quit << "dontQuitButton" << int(QMessageBox::Cancel);
    QTest::newRow("don't wait") << wait << "cancelButton" << 0;
    QTest::newRow("overwrite") << overwrite << "overwriteButton" << int(QMessageBox::Yes);
    QTest::newRow("overwrite by key") << overwrite << "Enter" << int(QMessageBox::Save);
    QTest::newRow("no copy by key") << overwriteOnly << "Enter" << int(QMessageBox::Cancel);
    QTest::newRow("replace") << replace << "yesButton" << 1;
    QTest::newRow("don't replace by key") << replace << "Enter" << 0;
    QTest::newRow("put back by key") << putBack << "Enter" << int(QMessageBox::Yes);
    QTest::newRow("put back closed") << putBack << "" << int(QMessageBox::Cancel);
    QTest::newRow("quit closed") << quit << "" << int(QMessageBox::Cancel);
}

void TestMessageBox::answers()
{
    QFETCH(Ask, ask);
    QFETCH(QString, button);
    answerModalDialog(button);
    QTEST(ask(), "answer");
}

void TestMessageBox::goesOnceAllIsSaved()
{
    int looks = 0;
    const auto isSaved = [&] { return ++looks == 2; };
    QCOMPARE(CMessageBox::backgroundProcessingCancelMessage(nullptr, "?", isSaved),
             QMessageBox::Discard);
    looks = 0;
    QVERIFY(CMessageBox::waitMessage(nullptr, "?", isSaved));
}

/// A file that others have changed fails to be saved, and the answer begins another save of it.
void TestMessageBox::staysWhileSomethingIsAsked()
{
    bool isSaved = false;
    bool isAnswered = false;
    onModalDialog([&](QDialog &) {
        isSaved = true;
        QTimer::singleShot(300, qApp, [&] {
            isSaved = false;
            answerModalDialog("yesButton");
        });
        isAnswered = CMessageBox::yesNoMessage(nullptr, "?") == QMessageBox::Yes;
        answerModalDialog("cancelButton");
    });
    QVERIFY(!CMessageBox::waitMessage(nullptr, "?", [&] { return isSaved; }));
    QVERIFY(isAnswered);
}

void TestMessageBox::questionsShowAboveNotices()
{
    bool isOnTop = false;
    onModalDialog([&](QDialog &notice) {
        onModalDialog([&](QDialog &question) {
            isOnTop = question.windowFlags().testFlag(Qt::WindowStaysOnTopHint);
            question.reject();
        });
        CMessageBox::yesNoMessage(nullptr, "?");
        notice.reject();
    });
    CMessageBox::warning(nullptr, "!");
    QVERIFY(isOnTop);
}

void TestMessageBox::choiceIsRememberedOnlyWithOk_data()
{
    QTest::addColumn<QString>("button");
    QTest::addColumn<bool>("remembered");
    QTest::newRow("ok") << "okButton" << true;
    QTest::newRow("cancel") << "cancelButton" << false;
    QTest::newRow("escape") << "" << false;
}

void TestMessageBox::choiceIsRememberedOnlyWithOk()
{
    QFETCH(QString, button);
    QFETCH(bool, remembered);
    onModalDialog([button](QDialog &dialog) {
        dialog.findChild<QCheckBox *>("rememberButton")->setChecked(true);
        answerModalDialog(button);
    });
    CMessageBox::okCancelRememberMessage(nullptr, "?");
    QCOMPARE(CMessageBox::loadWarpCheckboxState(), remembered);
    if (remembered) // no box opens that would need an answer
        QCOMPARE(CMessageBox::okCancelRememberMessage(nullptr, "?"), QMessageBox::Ok);
    CMessageBox::saveWarpCheckboxState(false);
}

void TestMessageBox::growsWithItsText()
{
    const auto sizeFor = [](const QString &text) {
        QSize size;
        onModalDialog([&size](QDialog &dialog) {
            const auto *label = dialog.findChild<QLabel *>("textLabel");
            if (label->height() >= label->heightForWidth(label->width()))
                size = dialog.size();
            dialog.reject();
        });
        CMessageBox::warning(nullptr, text, 165);
        return size;
    };
    QCOMPARE(sizeFor("Short"), QSize(520, 165));
    const QSize large = sizeFor(QString("A text of many words. ").repeated(40));
    QCOMPARE(large.width(), 520);
    QVERIFY(large.height() > 165);
    for (const char *part : {"w", "&", "&amp;", "\u5bfa", "\U0001f600", "e\u0301", "\u0628"}) {
        const QString name = QString(part).repeated(250) + ".jpg";
        QCOMPARE(sizeFor(name).width(), 520);
        QCOMPARE(sizeFor("<p>" + name.toHtmlEscaped() + "</p>").width(), 520);
    }
}

TEST_CLASS(TestMessageBox)
#include "tst_messagebox.moc"

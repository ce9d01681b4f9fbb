#include "saving/backgroundsaverprogresswidget.h"
#include "saving/errordialog.h"
#include "support/testsuite.h"

#include <QLabel>
#include <QSignalSpy>
#include <QTest>
#include <QToolButton>

using namespace ApplicationCommand;

/// What the user is told while pictures are saved.
class TestProgress : public QObject
{
    Q_OBJECT

private slots:
    void remainingTime_data();
    void remainingTime();
    void canceledPicturesAreNoErrors();
    void batch();
    void errorsStayUntilSeen();
};

namespace {

QString textOf(const QWidget &strip, const char *label)
{
    const auto *const found = strip.findChild<QLabel *>(label);
    return found->isVisibleTo(&strip) ? found->text() : QString();
}

} // namespace

void TestProgress::remainingTime_data()
{
    QTest::addColumn<qint64>("msecs");
    QTest::addColumn<QString>("text");
    const auto add = [](qint64 msecs, const char *text) {
        QTest::addRow("%lld", msecs) << msecs << QString(text);
    };
    add(-1, "");
    add(1499, "About 1 second remaining");
    add(1500, "About 2 seconds remaining");
    add(59499, "About 59 seconds remaining");
    add(59500, "About 1 minute remaining");
    add(89999, "About 1 minute remaining");
    add(90000, "About 2 minutes remaining");
    add(3569999, "About 59 minutes remaining");
    add(3570000, "About 1 hour remaining");
    add(5399999, "About 1 hour remaining");
    add(5400000, "Less than 2 hours remaining");
    add(7200000, "About 2 hours remaining");
}

void TestProgress::remainingTime()
{
    QFETCH(qint64, msecs);
    QTEST(CRemainingTimer::toText(msecs), "text");
}

void TestProgress::canceledPicturesAreNoErrors()
{
    const QFileInfo file("/a.jpg");
    ErrorCollection errors;
    QVERIFY(!errors.addError(Canceled, file));
    QVERIFY(!errors.addError(ProcessingError, file));
    errors.forgetCanceled(file);
    QVERIFY(errors.addError(NoSpaceLeft, file));
    QCOMPARE(errors.errorCount(), 1);
}

void TestProgress::batch()
{
    CBackgroundSaverProgressWidget strip;
    for (const char *name : {"a", "b"}) {
        strip.onFileAdded(QFileInfo(name));
        strip.showSaverStarting();
    }
    QVERIFY(strip.isVisibleTo(nullptr));
    QCOMPARE(textOf(strip, "statusLabel"), "Saving 1 of 2");
    strip.updateProgress(50, 1, 2);
    QCOMPARE(textOf(strip, "statusLabel"), "Saving 2 of 2");
    strip.updateProgress(0, 0, 0);
    QCOMPARE(textOf(strip, "statusLabel"), QString());
    QCOMPARE(textOf(strip, "errorLabel"), "Done");

    strip.onFileAdded(QFileInfo("a"));
    strip.showSaverStarting();
    strip.markCanceled();
    strip.updateProgress(50, 0, 1); // was on its way
    strip.updateProgress(0, 0, 0);
    QCOMPARE(textOf(strip, "errorLabel"), "Canceled");
}

void TestProgress::errorsStayUntilSeen()
{
    CBackgroundSaverProgressWidget strip;
    strip.onFileAdded(QFileInfo("/a.jpg"));
    strip.showSaverStarting();
    strip.onImageSaveError(QFileInfo("/a.jpg"), NoSpaceLeft);
    strip.onImageSaveError(QFileInfo("/b.jpg"), NoSpaceLeft);
    strip.updateProgress(0, 0, 0);
    auto *const link = strip.findChild<QLabel *>("errorLabel");
    QVERIFY(link->text().contains("Show 2 errors"));

    QTRY_COMPARE(strip.height(), strip.maximumHeight());
    QTRY_VERIFY((emit link->linkActivated("showErrorslink"), strip.findChild<CErrorDialog *>()));
    const auto *const dialog = strip.findChild<CErrorDialog *>();
    QCOMPARE(textOf(*dialog, "errorTitle"),
             "2 images couldn't be saved as there's no more space on the destination drive.");
    QSignalSpy gone(dialog, &QObject::destroyed);
    QTest::keyClick(strip.findChild<CErrorDialog *>(), Qt::Key_A);
    QTRY_COMPARE(gone.count(), 1);

    strip.onImageSaveComplete(QFileInfo("/a.jpg"));
    QVERIFY(link->text().contains("Show 1 error<"));
}

TEST_CLASS(TestProgress)
#include "tst_progress.moc"

#include "backgroundsaver/backgroundsaverprogresswidget.h"
#include "backgroundsaver/errordialog.h"
#include "kit/modaldialog.h"
#include "support/testsuite.h"

#include <QLabel>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QToolButton>

using namespace ApplicationCommand;

/// What the user sees while pictures are saved.
class TestProgress : public QObject
{
    Q_OBJECT

private slots:
    void remainingTime_data();
    void remainingTime();
    void canceledPicturesAreNoErrors();
    void batch();
    void errorsStayUntilSeen();
    void failedSavesCanBeRepeated();
};

namespace {

QString textOf(const QWidget &strip, const char *label)
{
    const auto *const found = strip.findChild<QLabel *>(label);
    return found->isVisibleTo(&strip) ? found->text() : QString();
}

PendingFile pending(const QString &input, const QString &output = {}, double angle = 0)
{
    return PendingFile({.inputFileName = input,
                        .outputFileName = output,
                        .dictionary = Juv::Dictionary{{"Angle", angle}}});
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
    const PendingFile file = pending("/a.jpg");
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
        strip.onFileAdded(pending(name));
        strip.showSaverStarting();
    }
    QVERIFY(strip.isVisibleTo(nullptr));
    QCOMPARE(textOf(strip, "statusLabel"), "Saving 1 of 2");
    strip.updateProgress(50, 1, 2);
    QCOMPARE(textOf(strip, "statusLabel"), "Saving 2 of 2");
    strip.updateProgress(0, 0, 0);
    QCOMPARE(textOf(strip, "statusLabel"), QString());
    QCOMPARE(textOf(strip, "errorLabel"), "Done");

    strip.onFileAdded(pending("a"));
    strip.showSaverStarting();
    strip.markCanceled();
    strip.updateProgress(50, 0, 1); // sent before that
    strip.updateProgress(0, 0, 0);
    QCOMPARE(textOf(strip, "errorLabel"), "Canceled");
}

void TestProgress::errorsStayUntilSeen()
{
    CBackgroundSaverProgressWidget strip;
    strip.onFileAdded(pending("/a.jpg"));
    strip.showSaverStarting();
    strip.onImageSaveError(pending("/a.jpg"), NoSpaceLeft);
    strip.onImageSaveError(pending("/b.jpg"), NoSpaceLeft);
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

    strip.onImageSaveComplete(pending("/a.jpg"));
    QVERIFY(link->text().contains("Show 1 error<"));
}

void TestProgress::failedSavesCanBeRepeated()
{
    CBackgroundSaverProgressWidget strip;
    QStringList requests;
    connect(&strip, &CBackgroundSaverProgressWidget::saveAgainRequest, &strip,
            [&](const PendingFile &file) { requests.append(file.output()); });
    const auto linksOf = [&](const QString &path) {
        auto *const link = strip.findChild<QLabel *>("errorLabel");
        if (!strip.findChild<CErrorDialog *>())
            emit link->linkActivated("showErrorslink");
        for (QLabel *name : strip.findChildren<QLabel *>("errorFile")) {
            if (name->toolTip() == path && name->isVisible())
                return name->parent()->findChild<QLabel *>("errorLinks");
        }
        return static_cast<QLabel *>(nullptr);
    };
    strip.onFileAdded(pending("/a.jpg"));
    strip.showSaverStarting();
    strip.onImageSaveError(pending("/a.jpg", "/full/a.jpg", 1), NoSpaceLeft);
    strip.onImageSaveError(pending("/b.jpg", "/taken.jpg"), SameNameExists);
    strip.updateProgress(0, 0, 0);
    QTRY_COMPARE(strip.height(), strip.maximumHeight());

    // The same picture with other corrections is another result.
    strip.onImageSaveComplete(pending("/a.jpg", "/elsewhere/a.jpg", 2));
    strip.onImageSaveComplete(pending("/a.jpg", "/elsewhere/a.tif", 1)); // so is another format
    QCOMPARE(strip.failedFiles().size(), 2);

    QTRY_VERIFY(linksOf("/a.jpg"));
    QVERIFY(!linksOf("/b.jpg")->text().contains("again")); // it would replace a file unasked
    emit linksOf("/a.jpg")->linkActivated("again");
    QCOMPARE(requests, QStringList{"/full/a.jpg"});
    QCOMPARE(strip.failedFiles().size(), 1);

    const QTemporaryDir folder;
    const QString chosen = folder.filePath("b.jpg");
    onModalDialog([&](QDialog &dialog) {
        dialog.findChild<QLineEdit *>("fileNameEdit")->setText(chosen);
        dialog.accept();
    });
    emit linksOf("/b.jpg")->linkActivated("elsewhere");
    QCOMPARE(requests.last(), chosen);
    QVERIFY(strip.failedFiles().isEmpty());

    // Another picture takes the place, then a newer copy of this one.
    CFileProcessCommand copy = pending("/a.jpg", "/full/a.jpg", 1).command();
    copy.replaced = Juv::FileStamp{.size = 1};
    strip.onImageSaveError(PendingFile(copy), NoSpaceLeft);
    strip.onImageSaveComplete(pending("/b.jpg", "/full/a.jpg"));
    QCOMPARE(strip.failedFiles().first().command().replaced, Juv::FileStamp());
    strip.onFileAdded(pending("/a.jpg", "/full/a.jpg", 2));
    QVERIFY(strip.failedFiles().isEmpty());
}

TEST_CLASS(TestProgress)
#include "tst_progress.moc"

#include "app/sessionend.h"
#include "support/testsuite.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

class TestSessionEnd : public QObject
{
    Q_OBJECT

private slots:
    void resultsReplaceLongerOnes();
    void hostGetsTheResultOnce();
};

void TestSessionEnd::resultsReplaceLongerOnes()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("result");
    writeResultXml(path, -1);
    writeExitCode(path, 3);
    QFile file(path);
    QVERIFY(file.open(QIODevice::ReadOnly));
    QCOMPARE(file.readAll(), "3");
}

// It may have taken the file away when the program ends after all.
void TestSessionEnd::hostGetsTheResultOnce()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("result");
    SessionEnd end{{}, path};
    end.result = SomethingSaved;
    QCOMPARE(end.leaveResult(), int(SomethingSaved));
    QVERIFY(QFile::remove(path));
    QCOMPARE(end.leaveResult(), int(SomethingSaved));
    QVERIFY(!QFile::exists(path));
}

TEST_CLASS(TestSessionEnd)
#include "tst_sessionend.moc"

#include "support/testsuite.h"

#include <QCoreApplication>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

class TestLogger : public QObject
{
    Q_OBJECT

private slots:
    void startsAnewAndKeepsTheLastRun();

private:
    void runProgram(const QString &text);
    QString log(const QString &name) const;

    QTemporaryDir m_home;
};

void TestLogger::runProgram(const QString &text)
{
    QProcess program;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("XDG_DATA_HOME", m_home.path());
    program.setProcessEnvironment(environment);
    program.start(QCoreApplication::applicationDirPath() + "/logwriter", {text});
    QVERIFY(program.waitForFinished());
    QCOMPARE(program.exitStatus(), QProcess::NormalExit);
    QCOMPARE(program.exitCode(), 0);
}

QString TestLogger::log(const QString &name) const
{
    QFile file(m_home.filePath("Juv_Labs/Juv Orthane 5/Logs/" + name));
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

void TestLogger::startsAnewAndKeepsTheLastRun()
{
    runProgram("first");
    QVERIFY(log("test.txt.1").isEmpty());
    runProgram("zweite Größe");

    QVERIFY(log("test.txt.1").contains("main: during first"));
    const QString now = log("test.txt");
    QVERIFY(!now.contains("first"));
    // In this order, each from where the one before ended.
    qsizetype at = 0;
    for (const char *line : {"INFO test.txt <> - JUV_NAMESPACE::initLogger: Current time (UTC): ",
                             "Build type: Product", "logInformation: Caf modules path: ",
                             "WARN test.txt <> - main: before zweite Größe",
                             "INFO test.txt <> - main: during zweite Größe",
                             "WARN test.txt <> - x (a:12, f)", "LastWords: after main"}) {
        at = now.indexOf(line, at);
        QVERIFY2(at >= 0, qPrintable(line + ("\nis missing in\n" + now)));
    }
}

TEST_CLASS(TestLogger)
#include "tst_logger.moc"

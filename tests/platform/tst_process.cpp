#include "platform/loadedlibrary.h"
#include "platform/threadname.h"
#include "support/testsuite.h"

#include <QFile>
#include <QTest>

#include <thread>

class TestProcess : public QObject
{
    Q_OBJECT

private slots:
    void threadHasAName();
    void loadedLibrariesAreFound();
};

void TestProcess::threadHasAName()
{
    QByteArray name;
    std::thread([&name] {
        setCurrentThreadNameDebug("a name longer than fifteen");
        QFile file("/proc/thread-self/comm");
        if (file.open(QIODevice::ReadOnly))
            name = file.readAll().trimmed();
    }).join();
    QCOMPARE(name, "a name longer t");
}

void TestProcess::loadedLibrariesAreFound()
{
    QVERIFY(loadedLibraryPath("Qt6Core").contains("/libQt6Core.so"));
    QVERIFY(loadedLibraryPath("missing").isEmpty());
}

TEST_CLASS(TestProcess)
#include "tst_process.moc"

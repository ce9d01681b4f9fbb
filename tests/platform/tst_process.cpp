#include "platform/loadedlibrary.h"
#include "platform/loopback.h"
#include "platform/threadname.h"
#include "support/testsuite.h"

#include <QFile>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>

#include <thread>

#include <unistd.h>

class TestProcess : public QObject
{
    Q_OBJECT

private slots:
    void threadHasAName();
    void loadedLibrariesAreFound();
    void socketsHaveAnAddressAndAProcess();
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

void TestProcess::socketsHaveAnAddressAndAProcess()
{
    QTcpServer server;
    QVERIFY(server.listen(QHostAddress("127.0.0.2")));
    const quint16 port = server.serverPort();
    QVERIFY(!hasLoopbackSocket(getpid(), port)); // listens at the same port, but elsewhere
    server.close();
    QVERIFY(server.listen(QHostAddress::LocalHost, port));
    QVERIFY(hasLoopbackSocket(getpid(), port));
    QVERIFY(!hasLoopbackSocket(getppid(), port));

    QTcpSocket socket;
    socket.connectToHost(QHostAddress::LocalHost, port);
    QVERIFY(socket.waitForConnected());
    QVERIFY(hasLoopbackSocket(getpid(), socket.localPort(), port));
    QVERIFY(!hasLoopbackSocket(getpid(), socket.localPort()));
}

TEST_CLASS(TestProcess)
#include "tst_process.moc"

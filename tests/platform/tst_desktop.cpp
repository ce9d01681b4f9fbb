#include "platform/displayprofile.h"
#include "platform/filemanager.h"
#include "support/testsuite.h"

#include <QDBusConnection>
#include <QDBusMetaType>
#include <QDBusObjectPath>
#include <QGuiApplication>
#include <QProcess>
#include <QScreen>
#include <QTest>
#include <QThread>

// A desktop of our own, on a bus of its own.

class ColorManager : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.ColorManager")

public:
    QString screen;

public slots:
    QDBusObjectPath FindDeviceByProperty(const QString &key, const QString &value)
    {
        const bool known = key == "XRANDR_name" && value == screen;
        return QDBusObjectPath(known ? "/screen" : "/other");
    }
};

class ColorDevice : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.ColorManager.Device")
    Q_PROPERTY(QList<QDBusObjectPath> Profiles READ profiles)

public:
    QList<QDBusObjectPath> profiles() const
    {
        return {QDBusObjectPath("/used"), QDBusObjectPath("/spare")};
    }
};

class ColorProfile : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.ColorManager.Profile")
    Q_PROPERTY(QString Filename READ filename)

public:
    QString filename() const { return "/profiles/screen.icc"; }
};

class FileManager : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.FileManager1")

public:
    QStringList shown;

public slots:
    void ShowItems(const QStringList &urls, const QString &) { shown = urls; }
};

class TestDesktop : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void cleanupTestCase();
    void profileOfAScreen();
    void filesAreShown();

private:
    QProcess m_daemon;
    QThread m_thread; // calls block the test's own
    ColorManager m_colors;
    ColorDevice m_device;
    ColorProfile m_profile;
    FileManager m_files;
};

void TestDesktop::initTestCase()
{
    m_daemon.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
    QVERIFY(m_daemon.waitForReadyRead());
    const QByteArray address = m_daemon.readLine().trimmed();
    qputenv("DBUS_SYSTEM_BUS_ADDRESS", address);
    qputenv("DBUS_SESSION_BUS_ADDRESS", address);

    qDBusRegisterMetaType<QList<QDBusObjectPath>>();
    m_colors.screen = QGuiApplication::primaryScreen()->name();
    QDBusConnection bus = QDBusConnection::connectToBus(address, "desktop");
    const std::pair<const char *, QObject *> objects[] = {
        {"/org/freedesktop/ColorManager", &m_colors},
        {"/screen", &m_device},
        {"/used", &m_profile},
        {"/org/freedesktop/FileManager1", &m_files},
    };
    for (const auto &[path, object] : objects) {
        object->moveToThread(&m_thread);
        QVERIFY(bus.registerObject(
            path, object, QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllProperties));
    }
    QVERIFY(bus.registerService("org.freedesktop.ColorManager"));
    QVERIFY(bus.registerService("org.freedesktop.FileManager1"));
    m_thread.start();
}

void TestDesktop::cleanupTestCase()
{
    QDBusConnection::disconnectFromBus("desktop");
    m_thread.quit();
    m_thread.wait();
    m_daemon.terminate();
    m_daemon.waitForFinished();
}

void TestDesktop::profileOfAScreen()
{
    QCOMPARE(displayProfilePath(*QGuiApplication::primaryScreen()), "/profiles/screen.icc");
}

void TestDesktop::filesAreShown()
{
    QVERIFY(showInFileManager({"/a b/ö#.jpg"}));
    QCOMPARE(m_files.shown, QStringList("file:///a%20b/%C3%B6%23.jpg"));
}

TEST_CLASS(TestDesktop)
#include "tst_desktop.moc"

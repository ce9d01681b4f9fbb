#include "platform/displayprofile.h"
#include "platform/filemanager.h"
#include "support/testsuite.h"

#include <QDBusConnection>
#include <QDBusContext>
#include <QDBusMetaType>
#include <QDBusObjectPath>
#include <QGuiApplication>
#include <QProcess>
#include <QScreen>
#include <QTest>
#include <QThread>
#include <QUrl>

// A desktop of our own, on a bus of its own.

class ColorManager : public QObject, protected QDBusContext
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.ColorManager")

public:
    QString screen;
    QList<QDBusObjectPath> displays;

public slots:
    QDBusObjectPath FindDeviceByProperty(const QString &key, const QString &value)
    {
        if (key != "XRANDR_name" || value != screen)
            sendErrorReply("org.freedesktop.ColorManager.NotFound", "no such device");
        return QDBusObjectPath("/screen");
    }
    QList<QDBusObjectPath> GetDevicesByKind(const QString &kind)
    {
        return kind == "display" ? displays : QList<QDBusObjectPath>();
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

class NetworkMounter : public QObject, protected QDBusContext
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.kde.KIOFuse.VFS")

public slots:
    QString mountUrl(const QString &url)
    {
        if (url == "sftp://me@server/a%20b/")
            return "/mounts/sftp/me@server/a b";
        sendErrorReply("org.kde.KIOFuse.VFS.Error.CannotMount", "no such folder");
        return {};
    }
};

class TestDesktop : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void cleanupTestCase();
    void profileOfAScreen_data();
    void profileOfAScreen();
    void filesAreShown();
    void remoteFilesAreMounted();

private:
    QProcess m_daemon;
    QThread m_thread; // calls block the test's own
    ColorManager m_colors;
    ColorDevice m_device;
    ColorProfile m_profile;
    FileManager m_files;
    NetworkMounter m_mounter;
};

void TestDesktop::initTestCase()
{
    m_daemon.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
    QVERIFY(m_daemon.waitForReadyRead());
    const QByteArray address = m_daemon.readLine().trimmed();
    qputenv("DBUS_SYSTEM_BUS_ADDRESS", address);
    qputenv("DBUS_SESSION_BUS_ADDRESS", address);

    qDBusRegisterMetaType<QList<QDBusObjectPath>>();
    QDBusConnection bus = QDBusConnection::connectToBus(address, "desktop");
    const std::pair<const char *, QObject *> objects[] = {
        {"/org/freedesktop/ColorManager", &m_colors},
        {"/screen", &m_device},
        {"/used", &m_profile},
        {"/org/freedesktop/FileManager1", &m_files},
        {"/org/kde/KIOFuse", &m_mounter},
    };
    for (const auto &[path, object] : objects) {
        object->moveToThread(&m_thread);
        QVERIFY(bus.registerObject(
            path, object, QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllProperties));
    }
    QVERIFY(bus.registerService("org.freedesktop.ColorManager"));
    QVERIFY(bus.registerService("org.freedesktop.FileManager1"));
    QVERIFY(bus.registerService("org.kde.KIOFuse"));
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

void TestDesktop::profileOfAScreen_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QList<QDBusObjectPath>>("displays");
    QTest::addColumn<QString>("profile");

    const QDBusObjectPath screen("/screen");
    const QDBusObjectPath other("/other");
    const QString ours = QGuiApplication::primaryScreen()->name();
    using Displays = QList<QDBusObjectPath>;
    QTest::newRow("by its name") << ours << Displays{other, screen} << "/profiles/screen.icc";
    QTest::newRow("the only one") << "eDP-1" << Displays{screen} << "/profiles/screen.icc";
    QTest::newRow("one of two") << "eDP-1" << Displays{screen, other} << "";
    QTest::newRow("none") << "eDP-1" << Displays() << "";
}

void TestDesktop::profileOfAScreen()
{
    QFETCH(QString, name);
    QFETCH(QList<QDBusObjectPath>, displays);
    QFETCH(QString, profile);
    m_colors.screen = name;
    m_colors.displays = displays;
    QCOMPARE(displayProfilePath(*QGuiApplication::primaryScreen()), profile);
}

void TestDesktop::filesAreShown()
{
    QVERIFY(showInFileManager({"/a b/ö#.jpg"}));
    QCOMPARE(m_files.shown, QStringList("file:///a%20b/%C3%B6%23.jpg"));
}

void TestDesktop::remoteFilesAreMounted()
{
    const QUrl file("sftp://me@server/a%20b/%C3%B6%23.jpg");
    QCOMPARE(mountRemoteFile(file), "/mounts/sftp/me@server/a b/ö#.jpg");
    QCOMPARE(mountRemoteFile(QUrl("sftp://me@server/gone/a.jpg")), "");
}

TEST_CLASS(TestDesktop)
#include "tst_desktop.moc"

#include "testsuite.h"

#include <QApplication>
#include <QTemporaryDir>
#include <QTest>

#include <map>

namespace {

std::map<QByteArray, TestSuite::Maker> &classes()
{
    static std::map<QByteArray, TestSuite::Maker> s_classes;
    return s_classes;
}

// Nothing that a test writes may reach the home of who runs it.
void moveHome(const QTemporaryDir &home)
{
    const QByteArray path = home.path().toLocal8Bit();
    qputenv("HOME", path);
    qputenv("XDG_CONFIG_HOME", path + "/config");
    qputenv("XDG_DATA_HOME", path + "/data");
    qputenv("XDG_CACHE_HOME", path + "/cache");
    qputenv("XDG_RUNTIME_DIR", path); // else a program that runs would be found
}

} // namespace

bool TestSuite::add(const char *className, Maker maker)
{
    return classes().emplace(className, std::move(maker)).second;
}

// Runs all classes, or only the one named by the first argument; the others go to Qt Test.
int main(int argc, char *argv[])
{
    const QTemporaryDir home;
    moveHome(home);
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);

    QStringList arguments = QCoreApplication::arguments();
    const QByteArray only = arguments.value(1).toLatin1();
    const bool single = classes().contains(only);
    if (single)
        arguments.removeAt(1);

    arguments.append("-nocrashhandler"); // it can hang, where a plain crash ends the program

    int failures = 0;
    for (const auto &[name, maker] : classes()) {
        if (!single || name == only)
            failures += QTest::qExec(maker().get(), arguments);
    }
    return failures == 0 ? 0 : 1;
}

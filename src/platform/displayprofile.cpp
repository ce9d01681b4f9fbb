#include "displayprofile.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QScreen>

namespace {

constexpr char kService[] = "org.freedesktop.ColorManager";
constexpr int kPatience = 500; // milliseconds; the user interface waits

QVariant ask(const QString &path, const QString &interface, const QString &method,
             const QVariantList &arguments)
{
    auto call = QDBusMessage::createMethodCall(kService, path, interface, method);
    call.setArguments(arguments);
    const QDBusMessage reply = QDBusConnection::systemBus().call(call, QDBus::Block, kPatience);
    return reply.type() == QDBusMessage::ReplyMessage ? reply.arguments().value(0) : QVariant();
}

QVariant property(const QDBusObjectPath &object, const char *interface, const char *name)
{
    const QVariant value = ask(object.path(), "org.freedesktop.DBus.Properties", "Get",
                               {QString(kService) + interface, name});
    return value.value<QDBusVariant>().variant();
}

} // namespace

QString displayProfilePath(const QScreen &screen)
{
    const QVariant device = ask("/org/freedesktop/ColorManager", kService, "FindDeviceByProperty",
                                {"XRANDR_name", screen.name()});
    if (!device.isValid())
        return {};
    const auto profiles = qdbus_cast<QList<QDBusObjectPath>>(
        property(device.value<QDBusObjectPath>(), ".Device", "Profiles"));
    if (profiles.isEmpty())
        return {};
    return property(profiles.first(), ".Profile", "Filename").toString(); // the first is in use
}

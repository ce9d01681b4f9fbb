#include "displayprofile.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QScreen>

namespace {

constexpr char kService[] = "org.freedesktop.ColorManager";
constexpr char kManager[] = "/org/freedesktop/ColorManager";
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

/// The path is empty when it isn't known.
QDBusObjectPath deviceOf(const QScreen &screen)
{
    const QVariant named =
        ask(kManager, kService, "FindDeviceByProperty", {"XRANDR_name", screen.name()});
    if (named.isValid())
        return named.value<QDBusObjectPath>();
    // Under Wayland, X11 programs see screens by other names. A single one is known all the same.
    if (screen.virtualSiblings().size() > 1)
        return {};
    const auto displays = qdbus_cast<QList<QDBusObjectPath>>(
        ask(kManager, kService, "GetDevicesByKind", {"display"}));
    return displays.size() == 1 ? displays.first() : QDBusObjectPath();
}

} // namespace

QString displayProfilePath(const QScreen &screen)
{
    const QDBusObjectPath device = deviceOf(screen);
    if (device.path().isEmpty())
        return {};
    const auto profiles =
        qdbus_cast<QList<QDBusObjectPath>>(property(device, ".Device", "Profiles"));
    if (profiles.isEmpty())
        return {};
    return property(profiles.first(), ".Profile", "Filename").toString(); // the first is in use
}

#include "filemanager.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QUrl>

constexpr int kPatience = 3000; // milliseconds; it may have to be started first

bool showInFileManager(const QStringList &files)
{
    QStringList urls;
    for (const QString &file : files)
        urls += QUrl::fromLocalFile(file).toString(QUrl::FullyEncoded);
    auto call = QDBusMessage::createMethodCall("org.freedesktop.FileManager1",
                                               "/org/freedesktop/FileManager1",
                                               "org.freedesktop.FileManager1", "ShowItems");
    call << urls << QString();
    const QDBusMessage reply = QDBusConnection::sessionBus().call(call, QDBus::Block, kPatience);
    return reply.type() == QDBusMessage::ReplyMessage;
}

#include "filemanager.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QUrl>

bool showInFileManager(const QStringList &files)
{
    QStringList urls;
    for (const QString &file : files)
        urls += QUrl::fromLocalFile(file).toString(QUrl::FullyEncoded);
    auto call = QDBusMessage::createMethodCall("org.freedesktop.FileManager1",
                                               "/org/freedesktop/FileManager1",
                                               "org.freedesktop.FileManager1", "ShowItems");
    call << urls << QString();
    const QDBusMessage reply = QDBusConnection::sessionBus().call(call);
    return reply.type() == QDBusMessage::ReplyMessage;
}

#include "filemanager.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusReply>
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

QString mountRemoteFile(const QUrl &file)
{
    auto call = QDBusMessage::createMethodCall("org.kde.KIOFuse", "/org/kde/KIOFuse",
                                               "org.kde.KIOFuse.VFS", "mountUrl");
    // The folder, as a new file can't be found yet.
    call << file.adjusted(QUrl::RemoveFilename).toString(QUrl::FullyEncoded);
    const QDBusReply<QString> folder = QDBusConnection::sessionBus().call(call);
    return folder.isValid() ? folder.value() + '/' + file.fileName() : QString();
}

#include "launch.h"

#include "utils/applicationstate.h"
#include "utils/productname.h"

#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>

namespace {

const QString kBringToTop = QStringLiteral("bringToTop");

} // namespace

ApplicationMode stringToAppMode(const QString &pluginName)
{
    if (pluginName == "lightroom")
        return ApplicationMode::Lightroom;
    if (pluginName == "aperture")
        return ApplicationMode::Aperture;
    if (pluginName == "photoshop")
        return ApplicationMode::Photoshop;
    return ApplicationMode::Standalone;
}

QString appModeToString(ApplicationMode mode)
{
    switch (mode) {
    case ApplicationMode::Standalone:
        return ApplicationModes::Standalone;
    case ApplicationMode::Photoshop:
        return ApplicationModes::Photoshop;
    case ApplicationMode::Lightroom:
        return ApplicationModes::Lightroom;
    case ApplicationMode::Aperture:
        return ApplicationModes::Aperture;
    case ApplicationMode::Undefined:
        break;
    }
    return "Unknown";
}

QString instanceId(ApplicationMode mode)
{
    return QString(kProductName + ' ' + appModeToString(mode)).replace(' ', '-');
}

QString crashWatcherKey(ApplicationMode mode)
{
    switch (mode) {
    case ApplicationMode::Photoshop:
        return JUV_NAMESPACE::CrashFlags::Photoshop;
    case ApplicationMode::Lightroom:
        return JUV_NAMESPACE::CrashFlags::Lightroom;
    case ApplicationMode::Aperture:
        return JUV_NAMESPACE::CrashFlags::Aperture;
    default:
        return JUV_NAMESPACE::CrashFlags::Standalone;
    }
}

QString messageForFiles(const QStringList &files)
{
    if (files.isEmpty())
        return kBringToTop;
    QJsonArray paths; // the other one has another working folder
    for (const QString &file : files)
        paths.append(QFileInfo(file).absoluteFilePath());
    return QString::fromUtf8(QJsonDocument(paths).toJson(QJsonDocument::Compact));
}

QStringList filesOfMessage(const QString &message)
{
    QStringList files;
    for (const QJsonValue &path : QJsonDocument::fromJson(message.toUtf8()).array())
        files.append(path.toString());
    return files;
}

#include "usagestatistichandler.h"

#include "hostapplications.h"
#include "utils/applicationstate.h"
#include "utils/productname.h"
#include "utils/settings.h"

#include <QEventLoop>
#include <QGuiApplication>
#include <QJsonDocument>
#include <QNetworkReply>
#include <QScreen>
#include <QSysInfo>
#include <QThread>
#include <QTimer>

#include <unistd.h>

using namespace JUV_NAMESPACE;

namespace {

QUrl service()
{
    return QUrl(CSettings::getStringFromPreferencesFile("Statistics/Url", {}));
}

QString textOf(const QSize &size)
{
    return QStringLiteral("%1x%2").arg(size.width()).arg(size.height());
}

// The computer and its system, in a few words each.
QJsonObject hardwareDescription()
{
    const qint64 memory = qint64(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE);
    const QScreen *screen = QGuiApplication::primaryScreen();
    const QSize size = screen ? screen->size() * screen->devicePixelRatio() : QSize();
    return {{"System", QSysInfo::prettyProductName()},
            {"Processor", QSysInfo::currentCpuArchitecture()},
            {"Cores", QThread::idealThreadCount()},
            {"Memory, GB", int(memory >> 30)},
            {"Screen", textOf(size)}};
}

} // namespace

UsageStatisticHandler::UsageStatisticHandler(QObject *parent) : QObject(parent)
{
    connect(&m_network, &QNetworkAccessManager::finished, this, [this](QNetworkReply *reply) {
        --m_pendingRequests;
        reply->deleteLater();
    });
}

bool UsageStatisticHandler::isEnabled()
{
    // The user has to have said yes: nothing stored isn't a yes.
    return CSettings().value("JuvSendStat").toString() == "1" && !service().isEmpty();
}

void UsageStatisticHandler::setHost(const QString &name, const QString &version)
{
    m_host = {{"Host", name}};
    if (!version.isEmpty())
        m_host["Host version"] = version;
}

QJsonObject UsageStatisticHandler::message(const QString &event, const QJsonObject &properties)
{
    QJsonObject all = properties;
    all["Product"] = kProductName;
    all["Version"] = productVersion();
    all["User"] = getUserID();
    return {{"event", event}, {"properties", all}};
}

void UsageStatisticHandler::send(const QString &event, const QJsonObject &properties)
{
    if (!isEnabled())
        return;
    QNetworkRequest request(service());
    request.setHeader(QNetworkRequest::ContentTypeHeader, "application/json");
    m_network.post(request, QJsonDocument(message(event, properties)).toJson());
    ++m_pendingRequests;
}

void UsageStatisticHandler::sendSessionStartedStatistics()
{
    if (!isEnabled())
        return;
    QJsonObject profile = hardwareDescription();
    const auto hosts = knownHostApplications();
    for (const auto &[kind, name] : {std::pair(PhotoshopHost, "Installed Photoshop version"),
                                     {TessaryHost, "Installed Juv Tessary version"},
                                     {LightroomHost, "Installed Lightroom Classic version"}}) {
        const auto installs = hosts[kind];
        profile[name] = installs.isEmpty() ? "None" : installs.lastKey().toString();
    }
    send("Session started", profile);
}

void UsageStatisticHandler::sendImageSavedStatistics(const QString &kind, const QSize &size)
{
    QJsonObject picture = m_host;
    picture["Kind"] = kind;
    picture["Size"] = textOf(size);
    send("Image saved", picture);
}

void UsageStatisticHandler::sendSessionEndedStatistics()
{
    send("Session ended");
    if (m_pendingRequests == 0)
        return;
    QEventLoop loop;
    QTimer::singleShot(1000, &loop, &QEventLoop::quit);
    connect(&m_network, &QNetworkAccessManager::finished, &loop, [&] {
        if (m_pendingRequests == 0)
            loop.quit();
    });
    loop.exec(QEventLoop::ExcludeUserInputEvents);
}

void UsageStatisticHandler::sendAbnormalTerminationStatistics(const QString &process,
                                                              const QString &reason)
{
    send("Abnormal termination", {{"Process", process}, {"Reason", reason}});
}

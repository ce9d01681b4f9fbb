#include "moduledownload.h"

#include "modulefiles.h"
#include "utils/log.h"
#include "utils/settings.h"

#include <QNetworkReply>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kPatience = 30000; // milliseconds without any data
constexpr qint64 kLargestModule = 1 << 20;

} // namespace

QString moduleHost()
{
    return CSettings::getStringFromPreferencesFile("CAF/CafModuleHost", {});
}

ModuleDownload::~ModuleDownload()
{
    if (m_reply)
        m_reply->disconnect(this);
}

void ModuleDownload::start(const QString &moduleId)
{
    if (!ModuleFiles::isValidId(moduleId)) {
        emit finished(false);
        return;
    }
    QUrl address;
    address.setScheme("https");
    address.setHost(moduleHost());
    address.setPath(QString("/Modules/%1.caf").arg(moduleId));
    QNetworkRequest request(address);
    request.setTransferTimeout(kPatience);
    m_reply = m_network.get(request);
    connect(m_reply, &QNetworkReply::downloadProgress, m_reply, [this](qint64 received) {
        if (received > kLargestModule)
            m_reply->abort();
    });
    connect(m_reply, &QNetworkReply::finished, this, [this, moduleId] {
        const bool arrived = m_reply->error() == QNetworkReply::NoError;
        if (!arrived)
            writeLog('E', "ModuleDownload::start", m_reply->errorString());
        emit finished(arrived && ModuleFiles::install(moduleId, m_reply->readAll()));
    });
}

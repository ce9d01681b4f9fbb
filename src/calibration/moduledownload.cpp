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

QUrl moduleAddress(const QString &fileName)
{
    const QString host = moduleHost();
    QUrl address(host.contains("://") ? host : "https://" + host);
    address.setPath("/Modules/" + fileName);
    return address;
}

FileDownload::~FileDownload()
{
    if (m_reply)
        m_reply->disconnect(this);
}

void FileDownload::start(const QUrl &address, qint64 largestSize)
{
    QNetworkRequest request(address);
    request.setTransferTimeout(kPatience);
    m_reply = m_network.get(request);
    connect(m_reply, &QNetworkReply::readyRead, m_reply, [this, largestSize] {
        if (m_reply->bytesAvailable() > largestSize)
            m_reply->abort();
    });
    connect(m_reply, &QNetworkReply::finished, this, [this] {
        const bool arrived = m_reply->error() == QNetworkReply::NoError;
        if (!arrived)
            writeLog('E', "FileDownload::start", m_reply->errorString());
        emit finished(arrived ? m_reply->readAll() : QByteArray());
    });
}

void ModuleDownload::start(const QString &moduleId)
{
    if (!ModuleFiles::isValidId(moduleId)) {
        emit finished(false);
        return;
    }
    connect(&m_file, &FileDownload::finished, this, [this, moduleId](const QByteArray &content) {
        emit finished(ModuleFiles::install(moduleId, content));
    });
    m_file.start(moduleAddress(moduleId + ".caf"), kLargestModule);
}

#include "checkforupdatemanager.h"

#include "kit/externallinks.h"
#include "kit/messagebox.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/soap/soaphttptransport.h"

#include <QVersionNumber>

using namespace JUV_NAMESPACE;

namespace {

const QString kAutoCheckKey = QStringLiteral("CheckForUpdate/isAutoCheck");
const QString kLastCheckKey = QStringLiteral("CheckForUpdate/lastCheck");

QUrl service()
{
    return QUrl(CSettings::getStringFromPreferencesFile("CheckForUpdate/Url", {}));
}

} // namespace

bool SCheckForUpdateData::isNewerThan(const QString &version) const
{
    return QVersionNumber::fromString(newestVersion) > QVersionNumber::fromString(version);
}

CCheckForUpdateManager::CCheckForUpdateManager(QWidget *window)
    : QObject(window), m_window(window), m_transport(new QtSoapHttpTransport(this))
{
    connect(m_transport, qOverload<>(&QtSoapHttpTransport::responseReady), this,
            &CCheckForUpdateManager::onAnswer);
}

std::optional<bool> CCheckForUpdateManager::isAutoCheck()
{
    if (service().isEmpty())
        return {};
    return CSettings().value(kAutoCheckKey, true).toBool();
}

void CCheckForUpdateManager::setAutoCheck(bool check)
{
    if (isAutoCheck())
        CSettings().setValue(kAutoCheckKey, check);
}

bool CCheckForUpdateManager::isDue(const QDateTime &now)
{
    const QDateTime last =
        QDateTime::fromString(CSettings().value(kLastCheckKey).toString(), Qt::ISODate);
    return !last.isValid() || last > now || last.addDays(1) <= now;
}

void CCheckForUpdateManager::onCheckForUpdate()
{
    if (isAutoCheck().value_or(false) && isDue())
        ask(false);
}

void CCheckForUpdateManager::onNewCamera()
{
    if (isAutoCheck().value_or(false))
        ask(false);
}

void CCheckForUpdateManager::onForceCheckForUpdate()
{
    if (service().isEmpty())
        CMessageBox::information(m_window, tr("No service for updates is set."));
    else
        ask(true);
}

void CCheckForUpdateManager::ask(bool forUser)
{
    m_forUser = forUser;
    CSettings().setValue(kLastCheckKey, QDateTime::currentDateTime().toString(Qt::ISODate));
    QtSoapMessage request;
    request.setMethod({"CheckForUpdate", "urn:updates"});
    request.addMethodArgument("product", {}, kProductName);
    request.addMethodArgument("version", {}, JUV_VERSION);
    request.addMethodArgument("platform", {}, "linux");
    m_transport->setAction("CheckForUpdate");
    m_transport->submitRequest(request, service());
}

void CCheckForUpdateManager::onAnswer()
{
    const QtSoapMessage &answer = m_transport->getResponse();
    SCheckForUpdateData data;
    if (!answer.isFault())
        data = {answer.method()["version"].toString(), QUrl(answer.method()["url"].toString())};
    emit checkForUpdateRequestCompleted(data);
    if (m_forUser || data.isNewerThan(JUV_VERSION))
        show(data);
}

void CCheckForUpdateManager::show(const SCheckForUpdateData &data)
{
    if (data.newestVersion.isEmpty())
        CMessageBox::warning(m_window, tr("The service for updates can't be reached."));
    else if (!data.isNewerThan(JUV_VERSION))
        CMessageBox::information(m_window, tr("You have the newest version."));
    else if (CMessageBox::yesNoMessage(m_window,
                                       tr("Version %1 is available. Do you want to read about it?")
                                           .arg(data.newestVersion)) == QMessageBox::Yes)
        openExternalLink(data.page);
}

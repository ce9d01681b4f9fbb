#include "checkforupdatemanager.h"

#include "kit/externallinks.h"
#include "kit/messagebox.h"
#include "utils/productname.h"
#include "utils/settings.h"

using namespace JUV_NAMESPACE;

namespace {

const QString kAutoCheckKey = QStringLiteral("CheckForUpdate/isAutoCheck");
const QVersionNumber kOwnVersion = QVersionNumber::fromString(productVersion());

} // namespace

CCheckForUpdateManager::CCheckForUpdateManager(QWidget *window)
    : QObject(window), m_window(window), m_service("CheckForUpdate")
{
    connect(&m_service, &UpdateService::answered, this, &CCheckForUpdateManager::onAnswer);
}

std::optional<bool> CCheckForUpdateManager::isAutoCheck()
{
    if (!UpdateService::isSet())
        return {};
    return CSettings().value(kAutoCheckKey, true).toBool();
}

void CCheckForUpdateManager::setAutoCheck(bool check)
{
    if (isAutoCheck())
        CSettings().setValue(kAutoCheckKey, check);
}

void CCheckForUpdateManager::onCheckForUpdate()
{
    if (isAutoCheck().value_or(false) && m_service.isDue())
        check(false);
}

void CCheckForUpdateManager::onNewCamera()
{
    if (isAutoCheck().value_or(false))
        check(false);
}

void CCheckForUpdateManager::onForceCheckForUpdate()
{
    if (!UpdateService::isSet())
        CMessageBox::information(m_window, tr("No service for updates is set."));
    else
        check(true);
}

void CCheckForUpdateManager::check(bool forUser)
{
    m_forUser = m_forUser || forUser;
    if (!std::exchange(m_isChecking, true))
        m_service.ask(kProductName, productVersion());
}

void CCheckForUpdateManager::onAnswer(const SCheckForUpdateData &data)
{
    m_isChecking = false;
    const bool forUser = std::exchange(m_forUser, false);
    emit checkForUpdateRequestCompleted(data);
    if (forUser || data.isNewerThan(kOwnVersion))
        show(data);
}

void CCheckForUpdateManager::show(const SCheckForUpdateData &data)
{
    if (!data.isReached)
        CMessageBox::warning(m_window, tr("The service for updates can't be reached."));
    else if (data.newest.isNull())
        CMessageBox::warning(m_window, tr("The answer of the service for updates can't be read."));
    else if (!data.isNewerThan(kOwnVersion))
        CMessageBox::information(m_window, tr("You have the newest version."));
    else if (CMessageBox::yesNoMessage(m_window,
                                       tr("Version %1 is available. Do you want to read about it?")
                                           .arg(data.newest.toString())) == QMessageBox::Yes)
        openExternalLink(data.page);
}

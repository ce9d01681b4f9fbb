#include "modulelistupdate.h"

#include "modulelist.h"
#include "utils/background.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

using namespace JUV_NAMESPACE;

namespace {

constexpr qint64 kLargestList = 128 << 20;

} // namespace

ModuleListUpdate::ModuleListUpdate(QObject *parent)
    : QObject(parent),
      m_path(CStorageLocation::getCafDbFilePathCurrent()),
      m_service("CheckForCafDb")
{
    connect(&m_service, &UpdateService::answered, this, &ModuleListUpdate::onAnswer);
    connect(&m_file, &FileDownload::finished, this, &ModuleListUpdate::install);
}

void ModuleListUpdate::start()
{
    if (!UpdateService::isSet() || moduleHost().isEmpty() || !m_service.isDue())
        return emit finished(false);
    m_service.ask(CSettings::getStringFromPreferencesFile("CAF/CafModuleProductName", kProductName),
                  ModuleList(m_path).version().toString());
}

void ModuleListUpdate::onAnswer(const SCheckForUpdateData &newest)
{
    if (!newest.isNewerThan(ModuleList(m_path).version()))
        return emit finished(false);
    m_file.start(moduleAddress(CStorageLocation::getCafDbFileNameDefault()), kLargestList);
}

void ModuleListUpdate::install(const QByteArray &content)
{
    if (content.isEmpty())
        return emit finished(false);
    runInBackground(
        this, [path = m_path, content] { return ModuleList(path).replace(content); },
        [this](bool replaced) {
            writeLog(replaced ? 'D' : 'E', "ModuleListUpdate::install",
                     replaced ? "There is a new list of modules" : "The new list can't be used");
            emit finished(replaced);
        });
}

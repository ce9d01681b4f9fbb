#include "iccprofile.h"

#include "bridge/enginekeys.h"
#include "framework/colorspace.h"
#include "utils/filehelpers.h"
#include "utils/log.h"

#include <map>
#include <mutex>

using namespace JUV_NAMESPACE;

namespace {

std::mutex s_mutex; // guards the path
std::string s_path;

bool isReadable(const std::string &path)
{
    // Windows move often, but screens have few profiles.
    static std::map<std::string, bool> s_known;
    const auto [known, isNew] = s_known.try_emplace(path);
    if (isNew) {
        const Juv::ColorSpacePtr profile = Juv::ColorSpace::FromFile(path);
        known->second = profile && profile->IsValidForReadingData();
        if (!known->second) {
            writeLog('W', "IccProfile::setCurrentIccProfilePath",
                     QString("Current output ICC profile from system is invalid: \"%1\"")
                         .arg(QString::fromStdString(path)));
        }
    }
    return known->second;
}

} // namespace

void IccProfile::UpdateCurrentIccProfilePath(const QScreen *screen)
{
    setCurrentIccProfilePath(getIccProfileFilePathFromSystem(screen));
}

void IccProfile::setCurrentIccProfilePath(const std::string &path)
{
    const std::string usable = !path.empty() && isReadable(path) ? path : std::string();
    {
        const std::lock_guard lock(s_mutex);
        s_path = usable;
    }
    writeLog('D', "IccProfile::UpdateCurrentIccProfilePath",
             QString("Current ICC profile path: '%1'").arg(QString::fromStdString(usable)));
}

std::string IccProfile::currentIccProfilePath()
{
    const std::lock_guard lock(s_mutex);
    return s_path;
}

void IccProfile::setDisplayIccProfileKeys(Juv::Dictionary &parameters)
{
    const std::string path = currentIccProfilePath();
    if (path.empty()) {
        parameters.SetValueForKey(CeKeys::DisplayICCProfile, CeKeys::Working);
        return;
    }
    parameters.SetValueForKey(CeKeys::DisplayICCProfile, CeKeys::Custom);
    parameters.SetValueForKey(CeKeys::DisplayICCProfilePath, path);
}

#include "hostapplications.h"

#include <QDirIterator>

#include <optional>

namespace {

struct Host
{
    HostKind kind;
    bool (*isName)(const QString &name);
    const char *executable;
};

constexpr Host kHosts[] = {
    {LightroomHost,
     [](const QString &name) {
         return name == "Adobe Lightroom Classic" || name == "Adobe Lightroom Classic CC" ||
                name.startsWith("Adobe Photoshop Lightroom");
     },
     "lightroom.exe"},
    {PhotoshopHost,
     [](const QString &name) {
         return name.startsWith("Adobe Photoshop") && !name.contains(" Elements");
     },
     "Photoshop.exe"},
    {TessaryHost, [](const QString &name) { return name.startsWith("Juv Tessary"); },
     "Juv.Tessary.exe"},
};

std::optional<HostInstall> installOf(const Host &host, const InstalledApplication &application)
{
    const QVersionNumber version = QVersionNumber::fromString(application.version);
    if (!host.isName(application.name) || version.isNull() || application.folder.isEmpty())
        return {};
    QDirIterator files(application.folder, {host.executable}, QDir::Files,
                       QDirIterator::Subdirectories);
    if (!files.hasNext())
        return {};
    return HostInstall{version, files.next(), application.name};
}

} // namespace

QList<InstalledApplication> installedApplications()
{
    return {};
}

QMap<int, QMap<QVersionNumber, HostInstall>>
knownHostApplications(const QList<InstalledApplication> &installed)
{
    QMap<int, QMap<QVersionNumber, HostInstall>> hosts;
    for (const Host &host : kHosts) {
        auto &installs = hosts[host.kind];
        for (const InstalledApplication &application : installed) {
            const std::optional<HostInstall> install = installOf(host, application);
            if (install && !installs.contains(install->version))
                installs.insert(install->version, *install);
        }
    }
    return hosts;
}

#pragma once

#include <QList>
#include <QMap>
#include <QString>
#include <QVersionNumber>

/// An application as the system lists it.
struct InstalledApplication
{
    QString name;
    QString version;
    QString folder;
};

/// One that can hand its pictures over to this program.
struct HostInstall
{
    QVersionNumber version;
    QString executable;
    QString name;
};

enum HostKind { LightroomHost = 0, PhotoshopHost = 2, TessaryHost = 10 };

/// What the system lists. There is no such list on Linux, where none of the hosts runs.
QList<InstalledApplication> installedApplications();
/// All kinds, with what is installed of each.
QMap<int, QMap<QVersionNumber, HostInstall>>
knownHostApplications(const QList<InstalledApplication> &installed = installedApplications());

#include "modulefiles.h"

#include "engine/calibrationmodule.h"
#include "utils/log.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QRegularExpression>
#include <QSaveFile>
#include <QTemporaryFile>

using JUV_NAMESPACE::CStorageLocation;

namespace {

const QString kSuffix = QStringLiteral(".caf");

void copyWritable(const QString &resource, const QString &target)
{
    if (QFile::copy(resource, target))
        QFile::setPermissions(target, QFile::permissions(target) | QFile::WriteOwner);
}

bool isModule(const QByteArray &content)
{
    QTemporaryFile file;
    return file.open() && file.write(content) == content.size() && file.flush() &&
           Juv::CalibrationModule(file.fileName().toStdString()).Load();
}

} // namespace

void ModuleFiles::installInitial()
{
    const QString list = CStorageLocation::getCafDbFilePathCurrent();
    if (QFile::exists(list))
        return; // what the user has deleted since stays deleted
    const QDir folder(CStorageLocation::getCafModulesPathCurrent());
    folder.mkpath(".");
    for (const QFileInfo &module : QDir(":/calibration/caf").entryInfoList(QDir::Files))
        copyWritable(module.filePath(), folder.filePath(module.fileName()));
    copyWritable(":/calibration/db/CAFList.db", list); // last, as the sign that all are there
}

bool ModuleFiles::isValidId(const QString &id)
{
    static const QRegularExpression s_pattern("\\A[A-Za-z0-9._-]+\\z");
    return s_pattern.match(id).hasMatch() && !id.contains("..");
}

QString ModuleFiles::path(const QString &id)
{
    if (!CHECK("ModuleFiles::path", isValidId(id), id))
        return {};
    return QDir(CStorageLocation::getCafModulesPathCurrent()).filePath(id + kSuffix);
}

QStringList ModuleFiles::installedIds()
{
    QStringList ids;
    const QDir folder(CStorageLocation::getCafModulesPathCurrent());
    for (const QString &name : folder.entryList({'*' + kSuffix}, QDir::Files, QDir::Name)) {
        const QString id = name.chopped(kSuffix.size());
        if (isValidId(id))
            ids << id;
    }
    return ids;
}

bool ModuleFiles::install(const QString &id, const QByteArray &content)
{
    const QString target = path(id);
    if (target.isEmpty() || !isModule(content))
        return false;
    QDir().mkpath(CStorageLocation::getCafModulesPathCurrent());
    QSaveFile file(target);
    // On a full disk, Qt 6.4 would commit an empty file.
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() &&
           file.flush() && file.commit();
}

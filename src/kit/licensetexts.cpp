#include "licensetexts.h"

#include "utils/log.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>

namespace LicenseTexts {

QString agreement(const QString &language)
{
    QFile file(QString(":/eula/Eula-%1.html").arg(language.toUpper()));
    if (CHECK("LicenseTexts::agreement", file.open(QIODevice::ReadOnly), file.fileName()))
        return QString::fromUtf8(file.readAll());
    return language == "en" ? QString() : agreement("en");
}

QStringList files()
{
    const QDir folder(QCoreApplication::applicationDirPath() + "/Licenses");
    QStringList result;
    for (const QString &name :
         folder.entryList({"*.txt"}, QDir::Files, QDir::Name | QDir::IgnoreCase))
        result += folder.filePath(name);
    return result;
}

} // namespace LicenseTexts

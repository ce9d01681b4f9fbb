#pragma once

#include <QString>
#include <QStringList>

/// The licence agreement, and the licences of what the suite is built from. They lie as text files
/// in the folder "Licenses" beside the program.
namespace LicenseTexts {

/// As HTML, in English when there is none in this language ("de", "zh-CN").
QString agreement(const QString &language);

QStringList files();

} // namespace LicenseTexts

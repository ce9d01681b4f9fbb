#include "foreignnames.h"

#include <QCoreApplication>
#include <QFileInfo>

QString foreignNameText(const QString &path)
{
    const QFileInfo file(path);
    if (!path.contains(QChar::ReplacementCharacter) || file.exists())
        return {};
    return QCoreApplication::translate("ForeignNames", "“%1” can't be opened, because its name or "
                                                       "that of its folder isn't UTF-8. Please "
                                                       "rename it in the file manager.")
        .arg(file.fileName());
}

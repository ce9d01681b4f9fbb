#include "orphans.h"

#include <QDir>
#include <QFileInfo>

#include <csignal>

#include <unistd.h>

namespace {

QString programOf(const QString &process)
{
    return QFile::symLinkTarget("/proc/" + process + "/exe");
}

QString parentOf(const QString &process)
{
    QFile file("/proc/" + process + "/stat");
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const QByteArray line = file.readAll(); // the program's name may hold blanks and brackets
    return line.mid(line.lastIndexOf(')') + 2).split(' ').value(1);
}

} // namespace

void endOrphanedProcesses(const QString &helperPath)
{
    const QFileInfo helper(QFileInfo(helperPath).canonicalFilePath());
    for (const QFileInfo &process : QDir("/proc").entryInfoList({"[0-9]*"}, QDir::Dirs)) {
        const QString id = process.fileName();
        if (process.ownerId() != getuid() || programOf(id) != helper.filePath())
            continue;
        if (QFileInfo(programOf(parentOf(id))).path() != helper.path())
            kill(id.toInt(), SIGTERM);
    }
}

#include "sessionend.h"

#include "utils/log.h"

#include <QFile>

namespace {

void writeText(const QString &path, const QString &text)
{
    if (path.isEmpty())
        return;
    QFile file(path);
    CHECK("writeText", file.open(QIODevice::WriteOnly) && file.write(text.toUtf8()) > 0, path);
}

} // namespace

void writeResultXml(const QString &path, int exitCode)
{
    writeText(path, QStringLiteral("<?xml version=\"1.0\" encoding=\"UTF-8\" ?>"
                                   "<root><exitCode>%1</exitCode></root>")
                        .arg(exitCode));
}

void writeExitCode(const QString &path, int exitCode)
{
    writeText(path, QString::number(exitCode));
}

int SessionEnd::leaveResult()
{
    const int code = result;
    if (isLeft.exchange(true))
        return code;
    writeResultXml(resultXmlPath, code);
    writeExitCode(exitCodePath, code);
    JUV_NAMESPACE::writeLog('D', "main", QStringLiteral("Return with result: %1").arg(code));
    return code;
}

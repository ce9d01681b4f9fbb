#include "filechecks.h"

#include "framework/replacementfile.h"

#include <QFileInfo>
#include <QStorageInfo>

using namespace ApplicationCommand;

namespace BackgroundProcessing {

namespace {

bool canCreate(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::NewOnly) && file.remove();
}

} // namespace

SaveErrorCode checkFiles(const QString &inputPath, const QString &outputPath,
                         const Juv::FileStamp &replaced)
{
    constexpr qint64 kLeastSpace = 10 << 20;
    if (!QFileInfo(inputPath).isFile() || !QFile(inputPath).open(QIODevice::ReadOnly))
        return InputNotFound;
    const QString folder = QFileInfo(outputPath).path();
    if (!QFileInfo(folder).isDir())
        return FolderNotFound;
    const QStorageInfo disk(folder);
    if (disk.bytesTotal() > 0 && disk.bytesAvailable() < kLeastSpace)
        return NoSpaceLeft;
    if (!QFile::exists(outputPath))
        return canCreate(outputPath) ? NoError : WriteProtected;
    if (Juv::StampOf(outputPath.toStdString()) != replaced)
        return SameNameExists;
    return Juv::MayWrite(outputPath.toStdString()) ? NoError : WriteProtected;
}

} // namespace BackgroundProcessing

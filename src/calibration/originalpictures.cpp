#include "originalpictures.h"

#include "bridge/imageformats.h"

#include <QDir>

QStringList getPossibleOriginalImagesForImage(const QString &picturePath)
{
    const QFileInfo picture(picturePath);
    const QString name = picture.completeBaseName();
    QStringList originals;
    for (const QFileInfo &file : picture.dir().entryInfoList(QDir::Files, QDir::Name)) {
        const Juv::FileFormat format = Juv::GetFileFormatFromPath(file.fileName().toStdString());
        if (file.completeBaseName() == name && CeUtils::isRawFileFormat(format))
            originals << file.filePath();
    }
    return originals;
}

#include "afmodulesmanager.h"

#include "bridge/imageformats.h"
#include "utils/log.h"

#include <QDir>

using namespace JUV_NAMESPACE;

void CAFModulesManager::reset()
{
    writeLog('D', "CAFModulesManager::reset", "Reseting CafDb manager");
    m_image.reset();
    m_state.clear();
}

QStringList getPossibleOriginalImagesForImage(const QString &picturePath)
{
    const QFileInfo picture(picturePath);
    const QString name = picture.completeBaseName();
    QStringList originals;
    for (const QFileInfo &file : picture.dir().entryInfoList(QDir::Files, QDir::Name)) {
        const Juv::FileFormat format =
            Juv::GetFileFormatFromPath(QFile::encodeName(file.fileName()).toStdString());
        if (file.completeBaseName() == name && CeUtils::isRawFileFormat(format))
            originals << file.filePath();
    }
    return originals;
}

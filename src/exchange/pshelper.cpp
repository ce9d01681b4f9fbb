#include "pshelper.h"

#include "utils/log.h"

#include <QFile>

using JUV_NAMESPACE::PhotoshopDataStructure;
using JUV_NAMESPACE::writeLog;

namespace PSHelper {

CJuvImageWrapperPtr load(PhotoshopDataStructure &record)
{
    if (!record.read()) {
        writeLog('E', "PSHelper::load", "Cannot deserialize data from photoshop structure");
        return nullptr;
    }
    record.setIntValue("exitCode", PhotoshopDataStructure::NothingSaved);
    const PhotoshopDataStructure::Pixels pixels = record.readPixels();
    if (!pixels.samples) {
        writeLog('E', "PSHelper::load", "Image is null in photoshop structure");
        record.writeAnswer(PhotoshopDataStructure::Failed);
        return nullptr;
    }
    const QString path = QString::fromUtf8(record.stringValue("originalImageFilePath"));
    if (!QFile::exists(path))
        writeLog('D', "PSHelper::load", "Original file path doesn't exist: " + path);
    const QByteArray profile = record.bytesValue("IccProfile");
    return CJuvImageWrapper::fromBuffer(pixels.samples, {pixels.width, pixels.height}, pixels.depth,
                                        record.stringValue("xmp").toStdString(),
                                        {profile.begin(), profile.end()}, path);
}

bool save(const Juv::PixelData *pixels, PhotoshopDataStructure &record)
{
    if (!pixels || pixels->Status() != 0 || pixels->Layout() != Juv::SampleLayout::kRgb ||
        pixels->BytesPerLine() != qint64(pixels->Width()) * 3 * pixels->BytesPerSample()) {
        record.writeAnswer(PhotoshopDataStructure::Failed);
        return false;
    }
    return record.writeAnswer(pixels->Buffer(), pixels->Width(), pixels->Height(),
                              8 * pixels->BytesPerSample());
}

} // namespace PSHelper

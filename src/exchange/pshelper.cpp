#include "pshelper.h"

#include "utils/log.h"

#include <QFile>

#include <cstring>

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
        pixels->Width() < 1 || pixels->Height() < 1) {
        record.writeAnswer(PhotoshopDataStructure::Failed);
        return false;
    }
    const qint64 bytesPerLine = qint64(pixels->Width()) * 3 * pixels->BytesPerSample();
    const std::shared_ptr<char> packed(
        static_cast<char *>(std::malloc(bytesPerLine * pixels->Height())), std::free);
    for (int y = 0; packed && y < pixels->Height(); ++y)
        std::memcpy(packed.get() + y * bytesPerLine, pixels->Row<char>(y), bytesPerLine);
    return record.writeAnswer(
        {packed, pixels->Width(), pixels->Height(), 8 * pixels->BytesPerSample()});
}

} // namespace PSHelper

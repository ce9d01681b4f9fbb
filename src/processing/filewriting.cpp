#include "filewriting.h"

#include "bridge/imageformats.h"
#include "framework/replacementfile.h"
#include "targetcache.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"
#include "writtenfiles.h"

#include <QFileInfo>

using namespace JUV_NAMESPACE;

namespace Processing {

RenderedPicture renderFull(const SaveOrder &order, Juv::SampleType sampleType,
                           Juv::Progress &progress)
{
    TargetCache targets(order.agent);
    Juv::Target *const target = targets.target("save", Juv::CorrectionMode::Save, order.parameters);
    if (!target)
        return {};
    if (CSettings().value("logSaverParams").toBool()) {
        writeLog('D', "Saving", "save image using parameters:");
        writeLog('D', "Saving", QString::fromStdString(target->Parameters().StringRepr()));
    }
    return render(*target, {.sampleType = sampleType, .layout = PixelLayout::Rgb24}, progress);
}

RenderedPicture renderFor(const FileOptions &options, const SaveOrder &order,
                          Juv::Progress &progress)
{
    const bool keepsDepth = CeUtils::editableFormatOfSuffix(QFileInfo(options.path).suffix()) ==
                                Juv::FileFormat::kTiff &&
                            !options.tiffTo8Bits;
    const auto type = keepsDepth ? order.picture->image()->SampleType() : Juv::SampleType::kUInt8;
    return renderFull(order, type, progress);
}

SaveResult writeFile(const SaveOrder &order, const FileOptions &options,
                     const RenderedPicture &rendered, Juv::Progress &progress)
{
    if (rendered.error == OutOfMemory)
        return {{Juv::ImageStatusCode::TooLarge, "There is not enough memory."}};
    if (!rendered.pixels)
        return {{Juv::ImageStatusCode::Damaged, "The picture can't be rendered."}};
    writeLog('D', "Saving", "Save image to file: " + options.path);
    Juv::Dictionary writerOptions;
    writerOptions.SetValueForKey(Juv::kImageSaveOptionJPEGQuality, options.jpegQuality);
    writerOptions.SetValueForKey(Juv::kImageSaveOptionTIFFCompression, options.tiffCompress);
    writerOptions.SetValueForKey(Juv::kImageSaveOptionTIFFForce8bits, options.tiffTo8Bits);
    writerOptions.SetValueForKey(Juv::kImageSaveOptionCustomSoftwareTag,
                                 kProductName.toStdString());
    writerOptions.SetValueForKey(Juv::kImageSaveOptionEXIFData, true);
    writerOptions.SetValueForKey(Juv::kImageSaveOptionSafetyFolder,
                                 CStorageLocation::unfinishedSavesPath().toStdString());
    const QString picture = order.picture->filePath();
    if (options.replaced) {
        writerOptions.SetValueForKey(
            Juv::kImageSaveOptionReplacedStamp,
            replaceableFile(picture, options.path, *options.replaced).StringRepr());
    }

    const BeingWritten beingWritten(options.path);
    SaveResult result;
    const bool written = Juv::SavePixelDataWithExifDeduceFormat(
        *rendered.pixels, order.picture->metadata(), options.path.toStdString(), writerOptions,
        &result.status, &progress, order.picture->image()->GetColorSpace(), &result.file);
    if (written) {
        noteWritten(picture, options.path, result.file);
    } else {
        writeLog('W', "Saving",
                 QString("Failed to save of %1: %2")
                     .arg(options.path, QString::fromStdString(result.status.message)));
    }
    return result;
}

SaveResult saveFile(const SaveOrder &order, const FileOptions &options, Juv::Progress &progress)
{
    const RenderedPicture rendered = renderFor(options, order, progress);
    Juv::Progress writing(progress.GetCancellationTest()); // that of the rendering is at its end
    return writeFile(order, options, rendered, writing);
}

Juv::ImageStatus finishSave(const Juv::UnfinishedSave &save)
{
    return Juv::RunImageJob(nullptr, [&save](Juv::ImageJob &) {
        const QString path = QString::fromStdString(save.target);
        noteWritten(path, path, Juv::ReplacementFile(save).Commit());
    });
}

} // namespace Processing

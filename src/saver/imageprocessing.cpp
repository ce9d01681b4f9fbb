#include "imageprocessing.h"

#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "bridge/imageformats.h"
#include "bridge/imageorientation.h"
#include "processing/filewriting.h"
#include "utils/log.h"

using namespace ApplicationCommand;
using namespace JUV_NAMESPACE;

namespace BackgroundProcessing {

namespace {

/// False when the module can't be read: the copy would lack the correction that the user sees.
bool setCalibrationModule(Juv::Agent &agent, const CJuvImageWrapper &picture,
                          const SourceFiles &files)
{
    constexpr const char *kFunction = "BackgroundProcessing::setCalibrationModule";
    if (!CHECK(kFunction, !files.calibration().isEmpty(), "Calibration path is empty."))
        return true; // there was none on the screen either
    const auto module = std::make_shared<Juv::CalibrationModule>(files.calibration().toStdString());
    if (!CHECK(kFunction, module->Load(), "Calibration module loading error"))
        return false;

    const Juv::MetadataPtr metadata =
        files.capture().isEmpty() ? nullptr : CJuvImageWrapper::loadMetadata(files.capture());
    const auto exif = metadata ? metadata->GetExifRepresentation() : nullptr;
    const bool isSet = exif && module->ValidateImage(*exif, *picture.image())
                           ? agent.SetProfileWithImageInfo(module, *exif)
                           : agent.SetProfile(module);
    if (!isSet)
        writeLog('E', kFunction, "CE could not set calibration module");
    return isSet;
}

} // namespace

SaveErrorCode errorOf(Juv::ImageStatusCode code)
{
    switch (code) {
    case Juv::ImageStatusCode::Ok:
        return NoError;
    case Juv::ImageStatusCode::TooLarge:
        return NotEnoughMemory;
    case Juv::ImageStatusCode::DiskFull:
        return NoSpaceLeft;
    case Juv::ImageStatusCode::ChangedByOthers:
        return SameNameExists;
    default:
        return ProcessingError;
    }
}

CFileProcessingFinishedCommand processImage(const CFileProcessCommand &command,
                                            const SourceFiles &files, Juv::Progress &progress)
{
    writeLog('D', "BackgroundProcessing::processImage",
             QString("Process image started.\ninputFile: \"%1\",\noutputFile: \"%2\"")
                 .arg(command.inputFileName, command.outputFileName));
    const auto ended = [&](SaveErrorCode code) {
        return CFileProcessingFinishedCommand{command.inputFileName, command.outputFileName, code};
    };
    using Picture = CJuvImageWrapper;
    QString reason;
    const CJuvImageWrapperPtr picture = Picture::createFromFile(
        files.picture(), {Picture::LogFailures | Picture::CheckSupport | Picture::AskEngine},
        Picture::LoadKind::Full, CeUtils::fileFormatOf(QFileInfo(files.picture()), false), nullptr,
        &reason);
    if (!files.isPictureUnchanged())
        return ended(InputChanged);
    if (!picture)
        return ended(reason == Picture::outOfMemoryText() ? NotEnoughMemory : ProcessingError);
    picture->setFilePath(command.inputFileName); // which identifies its older copies

    Juv::Dictionary parameters = *command.dictionary;
    if (!parameters.GetValueForKey(CeKeys::OutputOrientation).IsValid()) {
        parameters.SetValueForKey(CeKeys::OutputOrientation,
                                  ImageOrientation::fromMetadata(picture->metadata()).toString());
    }
    const auto agent = std::make_shared<Juv::Agent>(picture->image());
    if (CeUtils::usesCalibration(parameters) && !setCalibrationModule(*agent, *picture, files))
        return ended(ProcessingError);

    const Processing::SaveResult result =
        Processing::saveFile({picture, agent, parameters},
                             {command.outputFileName, command.jpegQuality, command.tiffCompression,
                              command.tiff8Bit, command.replaced},
                             progress);
    CFileProcessingFinishedCommand report = ended(errorOf(result.status.code));
    if (report.errorCode == NoError)
        report.written = result.file;
    return report;
}

} // namespace BackgroundProcessing

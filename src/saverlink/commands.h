#pragma once

#include "framework/descriptor.h"
#include "framework/filestamp.h"
#include "framework/value.h"
#include "protocoldata.h"

#include <QString>

#include <memory>
#include <optional>
#include <variant>

/// The messages between the program and its saver.
namespace ApplicationCommand {

/// How the save of one picture ended.
enum SaveErrorCode {
    NoError = 0,
    InputNotFound = 1,  ///< or it can't be read
    SameNameExists = 2, ///< or the file that was to be replaced is a newer one
    NoSpaceLeft = 3,
    WriteProtected = 4,
    FolderNotFound = 5,
    ProcessingError = 6, ///< also when the saver ended before the picture's turn came
    Canceled = 7,
    InputChanged = 8, ///< it is no longer the picture that the corrections were made for
    NotEnoughMemory = 9,
};

// To the saver

/// All that the saver needs to correct and write a picture by itself.
struct CFileProcessCommand
{
    QString inputFileName{};
    QString outputFileName{};
    /// The file of that name, if there was one when the user chose it.
    std::optional<Juv::FileStamp> replaced{};
    /// The input, even if another file has its name by now. Sent beside the keys; may be null.
    std::shared_ptr<const Juv::Descriptor> openedInput{};
    Juv::FileStamp inputStamp{};
    /// What the engine is given. None when it got damaged on the way.
    std::optional<Juv::Dictionary> dictionary = Juv::Dictionary();
    int jpegQuality = 0;
    bool tiff8Bit = false;
    bool tiffCompression = false;
    QString cafFileName{};          ///< the calibration module, empty for none
    QString originalExifFileName{}; ///< whose metadata describe the capture
};

/// Drops all pictures, also the one in work. They are not reported.
struct CCancelPendingTasksCommand
{
};

struct CQuitCommand
{
};

/// Crashes the saver, to test what follows.
struct CCrashCommand
{
};

// From the saver

struct CFileProcessingStartedCommand
{
    QString inputFileName{};
    QString outputFileName{};
};

struct CFileProcessingFinishedCommand
{
    QString inputFileName{};
    QString outputFileName;
    SaveErrorCode errorCode = NoError;
    std::optional<Juv::FileStamp> written{}; ///< the output, which others may have changed since
};

struct CProcessingProgressCommand
{
    double progressCount = 0; ///< of the picture in work, in percent
    qint64 processedCount = 0;
    qint64 totalCount = 0; ///< 0 when nothing is left to do, or to cancel
};

using CApplicationCommand =
    std::variant<CFileProcessCommand, CCancelPendingTasksCommand, CQuitCommand, CCrashCommand,
                 CFileProcessingStartedCommand, CFileProcessingFinishedCommand,
                 CProcessingProgressCommand>;

IPC::CProtocolData toProtocolData(const CApplicationCommand &command);
/// None for an unknown command.
std::optional<CApplicationCommand> fromProtocolData(const IPC::CProtocolData &data);

} // namespace ApplicationCommand

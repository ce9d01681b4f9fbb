#include "saving.h"

#include "bridge/imageformats.h"
#include "framework/replacementfile.h"
#include "framework/safetycopy.h"
#include "mailbox.h"
#include "rendering.h"
#include "targetcache.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"
#include "utils/waiting.h"

using namespace JUV_NAMESPACE;

namespace Processing {

namespace {

constexpr unsigned kTaskType = 602; // after all previews

// Answers when it goes, with what was found until then; so no way of ending a task is silent.
template <typename Result>
class Answer
{
public:
    using Done = std::function<void(const Result &)>;

    Answer(Mailbox &mailbox, Done done) : m_mailbox(mailbox), m_done(std::move(done)) {}
    ~Answer()
    {
        m_mailbox.post([done = std::move(m_done), result = result] { done(result); });
    }
    Answer(const Answer &) = delete;
    Answer &operator=(const Answer &) = delete;

    Result result{};

private:
    Mailbox &m_mailbox;
    Done m_done;
};

PixelDataPtr renderFull(const SaveOrder &order, Juv::SampleType sampleType, Juv::Progress &progress)
{
    TargetCache targets(order.agent);
    Juv::Target *const target = targets.target("save", Juv::CorrectionMode::Save, order.parameters);
    if (!target)
        return {};
    if (CSettings().value("logSaverParams").toBool()) {
        writeLog('D', "Saving", "save image using parameters:");
        writeLog('D', "Saving", QString::fromStdString(target->Parameters().StringRepr()));
    }
    return render(*target, {.sampleType = sampleType, .layout = PixelLayout::Rgb24}, progress)
        .pixels;
}

Juv::ImageStatus writeFile(const SaveOrder &order, const FileOptions &options,
                           const PixelDataPtr &pixels, const Juv::Testable *cancellation)
{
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
    if (options.replaced.size >= 0)
        writerOptions.SetValueForKey(Juv::kImageSaveOptionReplacedStamp,
                                     options.replaced.StringRepr());

    Juv::Progress progress(cancellation); // the other one is at its end
    Juv::ImageStatus status;
    const bool written = Juv::SavePixelDataWithExifDeduceFormat(
        *pixels, order.picture->metadata(), options.path.toStdString(), writerOptions, &status,
        &progress, order.picture->image()->GetColorSpace());
    if (!written) {
        writeLog('W', "Saving",
                 QString("Failed to save of %1: %2")
                     .arg(options.path, QString::fromStdString(status.message)));
    }
    return status;
}

} // namespace

Juv::ImageStatus saveFile(const SaveOrder &order, const FileOptions &options,
                          Juv::Progress &progress)
{
    const bool keepsDepth = CeUtils::editableFormatOfSuffix(QFileInfo(options.path).suffix()) ==
                                Juv::FileFormat::kTiff &&
                            !options.tiffTo8Bits;
    const auto type = keepsDepth ? order.picture->image()->SampleType() : Juv::SampleType::kUInt8;
    const PixelDataPtr pixels = renderFull(order, type, progress);
    if (!pixels)
        return {Juv::ImageStatusCode::Damaged, "The picture can't be rendered."};
    return writeFile(order, options, pixels, progress.GetCancellationTest());
}

Saving::~Saving()
{
    CGlobalTasksPool::instance().waitForJob(&m_job);
}

void Saving::saveToFile(SaveOrder order, FileOptions options, std::function<void(SaveResult)> done)
{
    add<SaveResult>(std::move(done), [=](Juv::Progress &progress) {
        const Juv::ImageStatus status = saveFile(order, options, progress);
        if (status.code == Juv::ImageStatusCode::ChangedByOthers)
            return SaveResult::ChangedByOthers;
        return status.IsOk() ? SaveResult::Saved : SaveResult::Failed;
    });
}

void Saving::renderPixels(SaveOrder order, std::function<void(const PixelDataPtr &)> done)
{
    add<PixelDataPtr>(std::move(done), [=](Juv::Progress &progress) {
        return renderFull(order, order.picture->image()->SampleType(), progress);
    });
}

void Saving::wait()
{
    waitNonBlocking([this] { return !isActive(); }, true);
}

template <typename Result>
void Saving::add(std::function<void(const Result &)> done,
                 std::function<Result(Juv::Progress &)> work)
{
    ++m_open;
    auto answer = std::make_shared<Answer<Result>>(m_mailbox, [this, done](const Result &result) {
        --m_open;
        done(result);
    });
    // The id is unique: a second save never takes the place of a first one.
    m_job.addTask(
        std::make_unique<FunctionTask>("SaveTaskId" + QString::number(++m_count), kTaskType,
                                       [answer = std::move(answer), work](Juv::Progress &progress) {
                                           answer->result = work(progress);
                                       }));
}

} // namespace Processing

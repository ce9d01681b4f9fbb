#include "saving.h"

#include "bridge/imageformats.h"
#include "framework/replacementfile.h"
#include "framework/safetycopy.h"
#include "mailbox.h"
#include "targetcache.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"
#include "utils/waiting.h"

#include <QHash>

#include <mutex>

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

SaveResult writeFile(const SaveOrder &order, const FileOptions &options, const PixelDataPtr &pixels,
                     const Juv::Testable *cancellation)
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
    const QString picture = order.picture->filePath();
    if (options.replaced) {
        writerOptions.SetValueForKey(
            Juv::kImageSaveOptionReplacedStamp,
            replaceableFile(picture, options.path, *options.replaced).StringRepr());
    }

    Juv::Progress progress(cancellation); // the other one is at its end
    SaveResult result;
    const bool written = Juv::SavePixelDataWithExifDeduceFormat(
        *pixels, order.picture->metadata(), options.path.toStdString(), writerOptions,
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

struct WrittenFiles
{
    struct File
    {
        QString picture;
        Juv::FileStamp stamp;
    };
    std::mutex mutex;            // guards what follows
    QHash<QString, File> newest; // by path
};

WrittenFiles &writtenFiles()
{
    static WrittenFiles files;
    return files;
}

} // namespace

void noteWritten(const QString &picture, const QString &path, const Juv::FileStamp &file)
{
    const std::lock_guard lock(writtenFiles().mutex);
    writtenFiles().newest[path] = {picture, file};
}

Juv::FileStamp replaceableFile(const QString &picture, const QString &path,
                               const Juv::FileStamp &chosen)
{
    const Juv::FileStamp present = Juv::StampOf(path.toStdString());
    const std::lock_guard lock(writtenFiles().mutex);
    const WrittenFiles::File ours = writtenFiles().newest.value(path);
    const bool isAgreed = chosen.size >= 0 || ours.picture == picture;
    return isAgreed && ours.stamp == present ? present : chosen;
}

SaveResult saveFile(const SaveOrder &order, const FileOptions &options, Juv::Progress &progress)
{
    const bool keepsDepth = CeUtils::editableFormatOfSuffix(QFileInfo(options.path).suffix()) ==
                                Juv::FileFormat::kTiff &&
                            !options.tiffTo8Bits;
    const auto type = keepsDepth ? order.picture->image()->SampleType() : Juv::SampleType::kUInt8;
    const RenderedPicture rendered = renderFull(order, type, progress);
    if (rendered.error == OutOfMemory)
        return {{Juv::ImageStatusCode::TooLarge, "There is not enough memory."}};
    if (!rendered.pixels)
        return {{Juv::ImageStatusCode::Damaged, "The picture can't be rendered."}};
    return writeFile(order, options, rendered.pixels, progress.GetCancellationTest());
}

Saving::~Saving()
{
    beginWaiting();
    CGlobalTasksPool::instance().waitForJob(&m_job);
}

void Saving::saveToFile(SaveOrder order, FileOptions options,
                        std::function<void(const SaveResult &)> done,
                        std::function<bool()> mayBegin)
{
    add<SaveResult>(
        std::move(done),
        [=](Juv::Progress &progress) { return saveFile(order, options, progress); },
        std::move(mayBegin));
}

void Saving::beginWaiting()
{
    while (!m_waiting.empty() && (!m_waiting.front().mayBegin || m_waiting.front().mayBegin())) {
        m_job.addTask(std::move(m_waiting.front().task));
        m_waiting.pop_front();
    }
}

void Saving::renderPixels(SaveOrder order, std::function<void(const RenderedPicture &)> done)
{
    add<RenderedPicture>(std::move(done), [=](Juv::Progress &progress) {
        return renderFull(order, order.picture->image()->SampleType(), progress);
    });
}

void Saving::wait()
{
    waitNonBlocking([this] { return !isActive(); }, true);
}

template <typename Result>
void Saving::add(std::function<void(const Result &)> done,
                 std::function<Result(Juv::Progress &)> work, std::function<bool()> mayBegin)
{
    ++m_open;
    auto answer = std::make_shared<Answer<Result>>(m_mailbox, [this, done](const Result &result) {
        --m_open;
        done(result);
    });
    // The id is unique: a second save never takes the place of a first one.
    auto task =
        std::make_unique<FunctionTask>("SaveTaskId" + QString::number(++m_count), kTaskType,
                                       [answer = std::move(answer), work](Juv::Progress &progress) {
                                           answer->result = work(progress);
                                       });
    m_waiting.push_back({std::move(task), std::move(mayBegin)});
    beginWaiting();
}

} // namespace Processing

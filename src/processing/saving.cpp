#include "saving.h"

#include "bridge/imageformats.h"
#include "framework/replacementfile.h"
#include "framework/safetycopy.h"
#include "mailbox.h"
#include "platform/answering.h"
#include "platform/volumes.h"
#include "targetcache.h"
#include "utils/background.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"
#include "utils/waiting.h"

#include <QScopeGuard>
#include <QTimer>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>

using namespace JUV_NAMESPACE;

namespace Processing {

// Answers when it goes, with what was found until then; so no way of ending a task is silent.
template <typename Result>
class Answer
{
public:
    using Done = std::function<void(const Result &)>;

    Answer(Mailbox &mailbox, Done done) : m_mailbox(mailbox), m_done(std::move(done)) {}
    ~Answer() { give(result); }
    Answer(const Answer &) = delete;
    Answer &operator=(const Answer &) = delete;

    /// Only the first one counts.
    void give(const Result &given)
    {
        if (!m_isGiven.exchange(true))
            tell(given);
    }
    /// What holds until then.
    void tell(const Result &given)
    {
        m_mailbox.post([done = m_done, given] { done(given); });
    }

    Result result{};
    Juv::Progress writing; // of the file; it may be given up as long as it replaces nothing

private:
    Mailbox &m_mailbox;
    const Done m_done;
    std::atomic<bool> m_isGiven = false;
};

namespace {

constexpr unsigned kTaskType = 602; // after all previews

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

struct WrittenFiles
{
    struct File
    {
        QString picture;
        Juv::FileStamp stamp;
    };
    std::mutex mutex; // guards what follows
    std::condition_variable closed;
    QHash<QString, File> newest; // by path
    QStringList open;            // that are being written
};

WrittenFiles &writtenFiles()
{
    static auto *const s_files = new WrittenFiles; // a thread may hang while the program ends
    return *s_files;
}

void setOpen(const QString &path, bool isOpen)
{
    const std::lock_guard lock(writtenFiles().mutex);
    if (isOpen)
        writtenFiles().open.append(path);
    else
        writtenFiles().open.removeOne(path);
    writtenFiles().closed.notify_all();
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

    setOpen(options.path, true);
    const QScopeGuard end([&] { setOpen(options.path, false); });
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

void giveUp(Answer<SaveResult> &answer)
{
    constexpr const char *kReason = "The share keeps silent.";
    answer.writing.Cancel();
    if (answer.writing.TestCancel())
        answer.give({{Juv::ImageStatusCode::CannotWrite, kReason}});
    else // the old file is being replaced, and nobody knows yet how that ends
        answer.tell({{Juv::ImageStatusCode::Unanswered, kReason}});
}

/// Not at once: the share may be waking up, or answer late as it is busy with this very file. So it
/// has to leave one question open all the time. As long as the answer lives, a thread is writing.
void giveUpWhenSilent(Mailbox &mailbox, const QString &path, std::chrono::milliseconds patience,
                      const std::weak_ptr<Answer<SaveResult>> &answer)
{
    const auto hasAnswered = std::make_shared<std::atomic<bool>>(false);
    backgroundThreads()->start([=] {
        awaitShare(path);
        *hasAnswered = true;
    });
    QTimer::singleShot(patience, &mailbox, [=, &mailbox] {
        const auto open = answer.lock();
        if (open && *hasAnswered)
            giveUpWhenSilent(mailbox, path, patience, answer);
        else if (open)
            giveUp(*open);
    });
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
    if (!Juv::HasNewContent(path.toStdString(), chosen))
        return present;
    const std::lock_guard lock(writtenFiles().mutex);
    const WrittenFiles::File ours = writtenFiles().newest.value(path);
    const bool isAgreed = chosen.size >= 0 || ours.picture == picture;
    return isAgreed && ours.stamp == present ? present : chosen;
}

SaveResult saveFile(const SaveOrder &order, const FileOptions &options, Juv::Progress &progress)
{
    const RenderedPicture rendered = renderFor(options, order, progress);
    Juv::Progress writing(progress.GetCancellationTest()); // the other one is at its end
    return writeFile(order, options, rendered, writing);
}

Juv::ImageStatus finishSave(const Juv::UnfinishedSave &save)
{
    return Juv::RunImageJob(nullptr, [&save](Juv::ImageJob &) {
        const QString path = QString::fromStdString(save.target);
        noteWritten(path, path, Juv::ReplacementFile(save).Commit());
    });
}

bool isWriting()
{
    std::unique_lock lock(writtenFiles().mutex);
    const QStringList paths = writtenFiles().open;
    lock.unlock();
    return !std::all_of(paths.begin(), paths.end(), isSilent);
}

void awaitWriting(const QString &path)
{
    WrittenFiles &files = writtenFiles();
    std::unique_lock lock(files.mutex);
    files.closed.wait(lock, [&] { return !files.open.contains(path); });
}

Saving::~Saving()
{
    beginWaiting();
    CGlobalTasksPool::instance().waitForJob(&m_job);
}

void Saving::saveToFile(SaveOrder order, FileOptions options,
                        std::function<void(const SaveResult &, bool isLate)> done,
                        std::function<bool()> mayBegin)
{
    const auto save = [=, this](const std::shared_ptr<Answer<SaveResult>> &answer,
                                Juv::Progress &progress) {
        const RenderedPicture rendered = renderFor(options, order, progress);
        const auto write = [=] {
            answer->result = writeFile(order, options, rendered, answer->writing);
        };
        if (shareOf(options.path).isEmpty())
            write();
        else if (!m_shareWrites.write(options.path, write, std::chrono::seconds(3)))
            m_mailbox.post([this, path = options.path, open = std::weak_ptr(answer)] {
                giveUpWhenSilent(m_mailbox, path, m_patience, open);
            });
    };
    add<SaveResult>(std::move(done), save, std::move(mayBegin));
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
    const auto render = [=](const std::shared_ptr<Answer<RenderedPicture>> &answer,
                            Juv::Progress &progress) {
        answer->result = renderFull(order, order.picture->image()->SampleType(), progress);
    };
    add<RenderedPicture>([=](const RenderedPicture &picture, bool) { done(picture); }, render);
}

void Saving::wait()
{
    waitNonBlocking([this] { return !isActive(); }, true);
}

template <typename Result>
void Saving::add(std::function<void(const Result &, bool isLate)> done, Work<Result> work,
                 std::function<bool()> mayBegin)
{
    const int number = ++m_count;
    m_open.insert(number);
    auto answer = std::make_shared<Answer<Result>>(m_mailbox, [=, this](const Result &result) {
        const bool isLate = !m_open.remove(number);
        done(result, isLate);
    });
    // The id is unique: a second save never takes the place of a first one.
    auto task = std::make_unique<FunctionTask>(
        "SaveTaskId" + QString::number(number), kTaskType,
        [answer = std::move(answer), work](Juv::Progress &progress) { work(answer, progress); });
    m_waiting.push_back({std::move(task), std::move(mayBegin)});
    beginWaiting();
}

} // namespace Processing

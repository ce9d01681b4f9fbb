#pragma once

#include "bridge/juvimagewrapper.h"
#include "engine/agent.h"
#include "framework/safetycopy.h"
#include "framework/status.h"
#include "processenginejob.h"
#include "rendering.h"
#include "sharewrites.h"

#include <QSet>

#include <deque>
#include <optional>

namespace Processing {

class Mailbox;
template <typename Result>
class Answer;

/// A corrected picture to be rendered at full size, as it was when somebody asked for it.
struct SaveOrder
{
    CJuvImageWrapperPtr picture;
    std::shared_ptr<Juv::Agent> agent;
    Juv::Dictionary parameters;
};

struct FileOptions
{
    QString path; ///< the suffix chooses the format
    int jpegQuality = 0;
    bool tiffCompress = false;
    bool tiffTo8Bits = false;
    /// The file that may be replaced: what was there, or wasn't, when the user chose the path. By
    /// default any.
    std::optional<Juv::FileStamp> replaced = {};
};

struct SaveResult
{
    Juv::ImageStatus status{Juv::ImageStatusCode::Cancelled, {}};
    Juv::FileStamp file = {}; ///< as it was written
};

/// Renders and writes on the calling thread. What fails is logged.
SaveResult saveFile(const SaveOrder &order, const FileOptions &options, Juv::Progress &progress);
/// Puts a copy where it belongs, on the calling thread.
Juv::ImageStatus finishSave(const Juv::UnfinishedSave &save);
/// Whether any thread is writing a picture, other than to a share that keeps silent.
bool isWriting();
/// Returns when no thread is writing this file any more; maybe never.
void awaitWriting(const QString &path);

/// Remembers what was written for a picture, here or by the saver.
void noteWritten(const QString &picture, const QString &path, const Juv::FileStamp &file);
/// The file that a save may replace: the chosen one, which may have new times by now, or what we
/// have written there since. Where there was none to be chosen, that must be of the same picture:
/// nobody has agreed to lose others.
Juv::FileStamp replaceableFile(const QString &picture, const QString &path,
                               const Juv::FileStamp &chosen);

/// Renders corrected pictures at full size, one after the other. Each order is carried out,
/// whatever happens to the opened picture meanwhile, and answered through the mailbox.
///
/// A share that keeps silent for longer than the patience counts as a failure, and nothing is
/// replaced there later. When that has begun already, the answer is `Unanswered`, and another one
/// comes late, if ever. All other orders are answered exactly once.
class Saving
{
public:
    Saving(Mailbox &mailbox, std::chrono::milliseconds patience)
        : m_mailbox(mailbox), m_patience(patience)
    {
    }
    /// Waits for the files.
    ~Saving();

    /// The order waits, and all that come after it, as long as it may not begin.
    void saveToFile(SaveOrder order, FileOptions options,
                    std::function<void(const SaveResult &, bool isLate)> done,
                    std::function<bool()> mayBegin = {});
    /// To be called when an order that waits may begin now.
    void beginWaiting();
    void renderPixels(SaveOrder order, std::function<void(const RenderedPicture &)> done);

    /// Whether an answer is missing, other than a late one.
    bool isActive() const { return !m_open.isEmpty(); }
    /// Waits for these answers. Events are handled meanwhile, but no user input.
    void wait();

private:
    struct Waiting
    {
        std::unique_ptr<CBaseTask> task;
        std::function<bool()> mayBegin;
    };
    template <typename Result>
    using Work = std::function<void(const std::shared_ptr<Answer<Result>> &, Juv::Progress &)>;
    template <typename Result>
    void add(std::function<void(const Result &, bool isLate)> done, Work<Result> work,
             std::function<bool()> mayBegin = {});

    Mailbox &m_mailbox;
    const std::chrono::milliseconds m_patience;
    QSet<int> m_open; // the numbers of orders without any answer
    int m_count = 0;
    std::deque<Waiting> m_waiting;
    ShareWrites m_shareWrites; // for the pool's thread
    CProcessEngineJob m_job;
};

} // namespace Processing

#pragma once

#include "mailbox.h"
#include "previewrenderer.h"
#include "processenginejob.h"

#include <memory>

class IProcessEngine;

namespace Processing {

/// Renders previews of one opened picture in the background; the engine's signals deliver them.
///
/// Requests only queue work. Those that newer ones replace are dropped or cancelled.
class Previews : public std::enable_shared_from_this<Previews>
{
public:
    /// Engine, mailbox and state outlive the previews.
    Previews(IProcessEngine &engine, Mailbox &mailbox, std::shared_ptr<Juv::Agent> agent,
             const SharedPictureState &state);

    void requestLowResolution(View view);
    void requestRegion(View view, const QRect &rect);
    /// Both views in a new orientation: at the same time, or the corrected one first.
    void requestRotated(bool together);
    void requestLoupe(const QRectF &rect);
    /// Renders on this thread. Only while nothing else is active.
    void renderLoupeNow(const QRectF &rect);

    void cancelAll();
    void cancel(View view);
    /// Call it when the corrections have changed: sharper pictures of the old ones are useless.
    void cancelSharpened();
    /// The next preview reports the view's size again, even if it is the same.
    void forgetSize(View view) { shown(view).isAnnounced = false; }
    /// Cancels everything, and waits until nothing runs any more. Keeps no objects of the engine.
    void stop();
    /// The same for good: no previews are emitted any more.
    void close();

    bool hasArrived() const { return m_hasArrived; }
    /// Whether the view shows more than its preview of the whole picture has.
    bool isRegionNeeded(View view) const;
    bool isActive() const { return m_running > 0 || m_job.isActive(); }
    bool hasPendingTasks() const { return m_job.hasPendingTasks(); }
    /// What the engine has computed for the last corrected preview.
    const Juv::Dictionary &outputParameters() const { return m_outputParameters; }

private:
    void cancelTasks(std::initializer_list<unsigned> types);

    // On the thread of the tasks

    /// Returns an error code.
    using Work = std::function<int(Juv::Progress &)>;
    std::unique_ptr<CBaseTask> announcedTask(const QString &id, unsigned type, Work work);
    std::unique_ptr<CBaseTask> loupeTask(const QRectF &rect);
    void post(std::function<void(Previews &)> message);

    // On the engine's thread

    void showLowResolution(View view, const Preview &preview);
    void showRegion(View view, const Preview &preview);
    void showLoupe(const QRectF &rect, const Preview &preview);
    /// Emits a new size. False when there is nothing to show, or the picture has been closed.
    bool announce(View view, const Preview &preview);
    struct Shown
    {
        QSize size;
        bool isAnnounced = false;
    };
    Shown &shown(View view) { return m_shown[int(view)]; }

    IProcessEngine &m_engine;
    Mailbox &m_mailbox;
    const SharedPictureState &m_state;
    PreviewRenderer m_renderer;

    Shown m_shown[2]; // by view
    Juv::Dictionary m_outputParameters;
    int m_running = 0; // reported as started, not yet as finished
    bool m_hasArrived = false;
    bool m_isClosed = false;
    SingleshotTimer m_geometryTimer{50};
    CProcessEngineJob m_job; // last, so that it is destroyed first: its tasks use the rest
};

} // namespace Processing

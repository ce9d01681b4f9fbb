#include "previews.h"

#include "iprocessengine.h"
#include "rendering.h"

namespace Processing {

namespace {

// The order in which previews are rendered.
enum TaskType : unsigned {
    Rotation = 200,
    Loupe = 300,
    Region = 500,
    LowResolution = 600,
};

unsigned typeFor(TaskType type, View view)
{
    return type + (view == View::Before ? 1 : 0);
}

QString idFor(const char *name, View view)
{
    return name + QString(view == View::Before ? "true" : "false");
}

} // namespace

Previews::Previews(IProcessEngine &engine, Mailbox &mailbox, std::shared_ptr<Juv::Agent> agent,
                   const SharedPictureState &state)
    : m_engine(engine), m_mailbox(mailbox), m_state(state), m_renderer(std::move(agent), state)
{
    QObject::connect(&m_geometryTimer, &QTimer::timeout, &m_engine,
                     &IProcessEngine::transformOutParamsChanged);
}

void Previews::requestLowResolution(View view)
{
    // A request that still waits will show the newest corrections anyway.
    m_job.addTask(
        announcedTask(idFor("LoResTaskId", view), typeFor(LowResolution, view),
                      [this, view](Juv::Progress &progress) {
                          const Preview preview = m_renderer.lowResolution(view, progress);
                          post([=](Previews &self) { self.showLowResolution(view, preview); });
                          return preview.error;
                      }),
        SameId::KeepsWaiting);
}

void Previews::requestRegion(View view, const QRect &rect)
{
    const unsigned type = typeFor(Region, view);
    cancelTasks({type});
    m_job.addDeferredTask(announcedTask(
        idFor("HiResTaskId", view), type, [this, view, rect](Juv::Progress &progress) {
            const Preview preview = m_renderer.region(view, rect, progress);
            post([=](Previews &self) { self.showRegion(view, preview); });
            return preview.error;
        }));
}

// Uses the shown size: that of the newest corrections may require a search for straight lines.
bool Previews::isRegionNeeded(View view) const
{
    return scaleForDisplay(m_state.copy().displayScale) <
           previewScale(m_shown[int(view)].size, kPreviewArea);
}

void Previews::requestRotated(bool together)
{
    m_job.addTask(announcedTask("RotationTaskId", Rotation, [=, this](Juv::Progress &progress) {
        const Preview after = m_renderer.lowResolution(View::After, progress);
        const auto showAfter = [=](Previews &self) { self.showLowResolution(View::After, after); };
        if (!together)
            post(showAfter);
        const Preview before = m_renderer.lowResolution(View::Before, progress);
        post([=](Previews &self) { self.showLowResolution(View::Before, before); });
        if (together)
            post(showAfter);
        return after.error ? after.error : before.error;
    }));
}

void Previews::requestLoupe(const QRectF &rect)
{
    cancelTasks({Loupe});
    m_job.addTask(loupeTask(rect));
}

void Previews::renderLoupeNow(const QRectF &rect)
{
    Juv::Progress progress;
    const std::unique_ptr<CBaseTask> task = loupeTask(rect);
    runGuarded(task->id(), [&] { task->run(progress); });
}

void Previews::cancelAll()
{
    m_job.cancelPendingTasks();
    m_job.cancelRunningTask();
}

void Previews::cancel(View view)
{
    if (view == View::Before)
        cancelTasks({typeFor(LowResolution, view), typeFor(Region, view)});
    else
        cancelTasks({typeFor(LowResolution, view), typeFor(Region, view), Loupe});
}

void Previews::cancelSharpened()
{
    cancelTasks({typeFor(Region, View::After), Loupe});
}

void Previews::stop()
{
    m_job.stop();
    m_renderer.forgetTargets();
}

void Previews::close()
{
    stop();
    m_isClosed = true;
    m_geometryTimer.stop();
    if (std::exchange(m_running, 0) > 0)
        emit m_engine.processingFinished();
}

void Previews::cancelTasks(std::initializer_list<unsigned> types)
{
    const auto isOneOf = [types](const CBaseTask &task) {
        return std::find(types.begin(), types.end(), task.taskType()) != types.end();
    };
    m_job.cancelPendingTasks(isOneOf);
    m_job.cancelRunningTask(isOneOf);
}

std::unique_ptr<CBaseTask> Previews::announcedTask(const QString &id, unsigned type, Work work)
{
    return std::make_unique<FunctionTask>(id, type, [=, this](Juv::Progress &progress) {
        post([](Previews &self) {
            ++self.m_running;
            emit self.m_engine.processingStarted();
        });
        int error = GeneralError;
        runGuarded(id, [&] { error = work(progress); });
        const bool failed = error != NoError && !progress.TestCancel();
        post([=](Previews &self) {
            --self.m_running;
            emit self.m_engine.processingFinished();
            if (!failed || self.m_isClosed)
                return;
            if (error == OutOfMemory)
                emit self.m_engine.outOfProcessingMemory();
            else
                emit self.m_engine.processingError(error);
        });
    });
}

std::unique_ptr<CBaseTask> Previews::loupeTask(const QRectF &rect)
{
    return std::make_unique<FunctionTask>("LoupeTaskId", Loupe, [=, this](Juv::Progress &progress) {
        const Preview preview = m_renderer.loupe(rect.toRect(), progress);
        post([=](Previews &self) { self.showLoupe(rect, preview); });
    });
}

void Previews::post(std::function<void(Previews &)> message)
{
    m_mailbox.post([weak = weak_from_this(), message = std::move(message)] {
        // Kept alive until the message is done: receivers of its signals may close the picture.
        const std::shared_ptr<Previews> self = weak.lock();
        if (self && !self->m_isClosed)
            message(*self);
    });
}

void Previews::showLowResolution(View view, const Preview &preview)
{
    if (preview.orientation != m_state.copy().orientation)
        return;
    if (view == View::After && !preview.image.isNull()) {
        m_outputParameters = preview.outputParameters;
        m_geometryTimer.start();
    }
    if (!announce(view, preview))
        return;
    const CProcessedImagePixmap pixmap{QPixmap::fromImage(preview.image), preview.pictureSize};
    if (view == View::Before)
        emit m_engine.loResInitialImageProcessed(pixmap);
    else
        emit m_engine.loResResultImageProcessed(pixmap);
}

void Previews::showRegion(View view, const Preview &preview)
{
    const PictureState state = m_state.copy();
    const bool isOutdated = view == View::Before ? preview.orientation != state.orientation
                                                 : preview.revision != state.revision;
    if (isOutdated || !isRegionNeeded(view) || !announce(view, preview))
        return;
    const CProcessedImagePixmap pixmap{QPixmap::fromImage(preview.image), preview.pictureSize};
    const bool isWholeArea = preview.area.size() == preview.pictureSize;
    if (view == View::Before)
        emit m_engine.hiResInitialImageProcessed(pixmap, preview.area, isWholeArea);
    else
        emit m_engine.hiResResultImageProcessed(pixmap, preview.area, isWholeArea);
}

void Previews::showLoupe(const QRectF &rect, const Preview &preview)
{
    if (preview.revision == m_state.copy().revision && !preview.image.isNull())
        emit m_engine.loupeResultImageProcessed(QPixmap::fromImage(preview.image), rect);
}

bool Previews::announce(View view, const Preview &preview)
{
    if (preview.image.isNull())
        return false;
    m_hasArrived = true;
    if (!shown(view).isAnnounced || shown(view).size != preview.pictureSize) {
        shown(view) = {preview.pictureSize, true};
        if (view == View::Before)
            emit m_engine.initialImageSizeChanged(preview.pictureSize);
        else
            emit m_engine.resultImageSizeChanged(preview.pictureSize);
    }
    return !m_isClosed;
}

} // namespace Processing

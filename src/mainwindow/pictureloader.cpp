#include "pictureloader.h"

#include "bridge/foreignnames.h"
#include "bridge/imageformats.h"
#include "platform/silentshares.h"
#include "utils/background.h"

#include <QCoreApplication>
#include <QSemaphore>

namespace {

LoadedPicture loadPicture(const QString &path, Juv::Progress &progress)
try {
    awaitShare(path);
    // If one hangs on a dead disk, the other goes on. More would need too much memory.
    static auto *const s_places = new QSemaphore(2); // which threads may still use at the end
    s_places->acquire();
    const QSemaphoreReleaser place(s_places);
    if (progress.TestCancel()) // while it waited for its turn
        return {};
    using Picture = CJuvImageWrapper;
    LoadedPicture loaded;
    const Juv::FileFormat format = CeUtils::fileFormatOf(QFileInfo(path), true);
    if (format != Juv::FileFormat::kNone) {
        loaded.picture = Picture::createFromFile(
            path, {Picture::LogFailures | Picture::CheckSupport | Picture::AskEngine},
            Picture::LoadKind::Full, format, &progress, &loaded.reason);
    }
    if (!loaded.picture && loaded.reason.isEmpty())
        loaded.reason = PictureLoader::refusalText(path);
    return loaded;
} catch (const std::bad_alloc &) {
    return {nullptr, CJuvImageWrapper::outOfMemoryText()};
}

} // namespace

PictureLoader::PictureLoader()
{
    m_threads->setMaxThreadCount(100); // most may wait for a share
}

PictureLoader::~PictureLoader()
{
    constexpr int kUntilItStops = 3000;
    if (m_progress)
        m_progress->Cancel(); // without a signal, as receivers may be half destroyed
    if (!m_threads->waitForDone(kUntilItStops))
        (void)m_threads.release(); // it would wait for ever
}

void PictureLoader::load(const QString &path,
                         const std::function<void(const LoadedPicture &)> &then)
{
    if (m_progress)
        m_progress->Cancel();
    m_progress = std::make_shared<Juv::Progress>();
    emit readingChanged(true);
    runInBackground(
        this, [path, progress = m_progress] { return loadPicture(path, *progress); },
        [this, progress = m_progress, then](const LoadedPicture &loaded) {
            if (progress != m_progress)
                return;
            m_progress.reset();
            emit readingChanged(false);
            then(loaded);
        },
        m_threads.get());
}

void PictureLoader::cancel()
{
    if (!m_progress)
        return;
    m_progress->Cancel();
    m_progress.reset();
    emit readingChanged(false);
}

double PictureLoader::progress() const
{
    return m_progress ? m_progress->ProgressValue() : 0;
}

QString PictureLoader::refusalText(const QString &path)
{
    const bool isReachable = mayTouch(path);
    const QString foreignName = isReachable ? foreignNameText(path) : QString();
    if (!foreignName.isEmpty())
        return foreignName;
    if (!path.isEmpty() && !(isReachable && QFileInfo(path).isReadable()))
        return QCoreApplication::translate(
            "BrowserPage", "The selected image could not be found. Please check that the file was "
                           "not moved and that the disk is connected.");
    return QCoreApplication::translate(
        "PictureOpening", "Sorry, but this file type is not supported. Please, try again.");
}

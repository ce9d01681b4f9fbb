#include "browser/files/filedatamodel.h"
#include "browser/files/filedatamodelproxy.h"
#include "browser/thumbnails/qimagediskcache.h"
#include "browser/views/thumbnailsview.h"
#include "framework/metadata.h"
#include "measure.h"
#include "photograph.h"

#include <QApplication>
#include <QDir>
#include <QEventLoop>
#include <QPainter>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTimer>

#include <atomic>
#include <filesystem>
#include <thread>

// How long a folder takes to show its names, beside the bare listing and reading of metadata, and
// its thumbnails, beside what libjpeg needs for the same pictures on as many threads. Scrolling is
// measured beside the drawing of as many pixels.

namespace {

constexpr int kPictures = 60; // as many as a large window shows
constexpr int kReduction = 8; // what 24 megapixels may lose for a thumbnail
constexpr int kFolder = 5000;

using Pictures = std::vector<std::string>;

template <typename Work>
void onAllThreads(const Pictures &pictures, Work work)
{
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    for (int i = 0; i < std::max(1, QThread::idealThreadCount() - 1); ++i) {
        threads.emplace_back([&] {
            for (size_t picture = next++; picture < pictures.size(); picture = next++)
                work(pictures[picture]);
        });
    }
}

void readAllBarely(const Pictures &pictures, int reduction)
{
    onAllThreads(pictures, [=](const std::string &path) { decodeBarely(path, reduction); });
}

void readAllMetadata(const Pictures &pictures)
{
    onAllThreads(pictures, [](const std::string &path) { Juv::Metadata::LoadMetadata(path); });
}

void loadAll(ThumbnailLoader &loader, const Pictures &pictures)
{
    QEventLoop loop;
    size_t count = 0;
    QObject::connect(&loader, &ThumbnailLoader::hiResImageLoaded, &loop, [&] {
        if (++count == pictures.size())
            loop.quit();
    });
    for (const std::string &path : pictures) {
        const QString file = QString::fromStdString(path);
        loader.load({file, {{file, Juv::FileFormat::kJpeg}}}, ThumbnailLoader::RenderedLevel);
    }
    loop.exec();
}

/// Shows a folder until the model emits the signal that it has come far enough.
template <typename Signal>
void showFolder(const QString &folder, Signal signal)
{
    CFileDataModel model;
    QEventLoop loop;
    QObject::connect(&model, signal, &loop, &QEventLoop::quit);
    model.scanner().addSource(std::make_unique<CDirFilesSource>(folder));
    loop.exec();
}

/// The longest time for which the window stands still while a folder fills.
void measurePauses(const QString &folder)
{
    using Clock = std::chrono::steady_clock;
    double longest = 0;
    auto last = Clock::now();
    QTimer ticks;
    QObject::connect(&ticks, &QTimer::timeout, [&] {
        const auto now = Clock::now();
        longest = std::max(longest, std::chrono::duration<double, std::milli>(now - last).count());
        last = now;
    });
    ticks.start(0);
    showFolder(folder, &CFileDataModel::scanningWasFinished);
    std::printf("longest pause meanwhile, of a frame\t%.1f\t16.7\t%.2f\n", longest, longest / 16.7);
}

/// Fills a folder with the same picture.
Pictures makeFolder(const QTemporaryDir &folder, const std::string &picture)
{
    Pictures pictures;
    for (int i = 0; i < kFolder; ++i) {
        pictures.push_back(folder.filePath("%1.jpg").arg(i).toStdString());
        std::filesystem::create_hard_link(picture, pictures.back());
    }
    return pictures;
}

void measureFolder(const std::string &picture)
{
    const QTemporaryDir folder;
    const Pictures pictures = makeFolder(folder, picture);
    const auto list = [&] { QDir(folder.path()).entryInfoList(QDir::Files); };
    compare(
        "first names of 5000 pictures",
        [&] { showFolder(folder.path(), &CFileDataModel::rowsInserted); }, list);
    compare(
        "all names of 5000 pictures",
        [&] { showFolder(folder.path(), &CFileDataModel::scanningWasFinished); },
        [&] { readAllMetadata(pictures); });
    measurePauses(folder.path());
}

bool showsAllThumbnails(const CThumbnailsView &view)
{
    const QAbstractItemModel &model = *view.model();
    if (model.rowCount() < kFolder)
        return false;
    for (int row = 0; view.visualRect(model.index(row, 0)).top() < view.height(); ++row) {
        const int state = model.index(row, 0).data(CFileDataModel::ThumbnailStateRole).toInt();
        if (ThumbnailState(state) != ThumbnailState::HiResLoaded)
            return false;
    }
    return true;
}

void measureView(const std::string &picture, DiskCache::CQImageDiskCache &cache)
{
    const QTemporaryDir folder;
    Pictures pictures = makeFolder(folder, picture);
    pictures.resize(kPictures);
    CThumbnailsView view;
    auto *const sorted = new CImageBrowserSortModel(&view);
    view.setModel(sorted);
    sorted->sort(0);
    view.setDiskCache(&cache);
    view.resize(1400, 900);
    view.setVignetteSize(8);
    view.show();
    const auto showFolder = [&] {
        view.showFolder(folder.path());
        while (!showsAllThumbnails(view))
            QApplication::processEvents(QEventLoop::WaitForMoreEvents, 1);
    };
    showFolder(); // fills the disk cache
    compare("visible thumbnails of 5000 pictures", showFolder, [&] { readAllBarely(pictures, 1); });

    const QPixmap pixels(view.viewport()->size());
    QPixmap canvas(pixels.size());
    QScrollBar &bar = *view.verticalScrollBar();
    compare(
        "a frame while scrolling",
        [&] {
            bar.setValue(bar.value() + bar.singleStep());
            view.viewport()->repaint();
        },
        [&] { QPainter(&canvas).drawPixmap(0, 0, pixels); }, 500);
}

} // namespace

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    const QTemporaryDir folder;
    Pictures pictures;
    Pictures small; // of the size of thumbnails
    for (int i = 0; i < kPictures; ++i) {
        pictures.push_back(folder.filePath("%1.jpg").arg(i).toStdString());
        small.push_back(folder.filePath("small%1.jpg").arg(i).toStdString());
    }
    encodeBarely(*makePhotograph(), pictures.front());
    const QImage photograph(QString::fromStdString(pictures.front()));
    for (int i = 0; i < kPictures; ++i) {
        QFile::copy(QString::fromStdString(pictures.front()), QString::fromStdString(pictures[i]));
        photograph.scaledToWidth(700).save(QString::fromStdString(small[i]), "JPG", 80);
    }

    measureFolder(pictures.front());

    ThumbnailLoader loader;
    compare(
        "60 thumbnails of 24 megapixels", [&] { loadAll(loader, pictures); },
        [&] { readAllBarely(pictures, kReduction); }, 3);

    DiskCache::CQImageDiskCache cache;
    cache.openOrCreateDiskCache(folder.filePath("cache"), 1000);
    loader.setDiskCache(&cache);
    loadAll(loader, pictures);
    compare(
        "60 thumbnails from the disk cache", [&] { loadAll(loader, pictures); },
        [&] { readAllBarely(small, 1); });
    measureView(small.front(), cache);
}

#include "browser/thumbnails/qimagediskcache.h"
#include "browser/thumbnails/thumbnailloader.h"
#include "measure.h"
#include "photograph.h"

#include <QApplication>
#include <QEventLoop>
#include <QTemporaryDir>

#include <atomic>
#include <thread>

// How long the thumbnails of a folder take; the reference is what libjpeg needs for the same
// pictures on as many threads.

namespace {

constexpr int kPictures = 60; // as many as a large window shows
constexpr int kReduction = 8; // what 24 megapixels may lose for a thumbnail

using Pictures = std::vector<std::string>;

/// Decodes a picture, reduced.
void readBarely(const std::string &path, int reduction)
{
    jpeg_decompress_struct codec;
    jpeg_error_mgr errors;
    codec.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&codec);
    std::FILE *file = std::fopen(path.c_str(), "rb");
    jpeg_stdio_src(&codec, file);
    jpeg_read_header(&codec, TRUE);
    codec.scale_num = 1;
    codec.scale_denom = reduction;
    jpeg_start_decompress(&codec);
    std::vector<JSAMPLE> row(size_t(codec.output_width) * 3);
    while (codec.output_scanline < codec.output_height) {
        JSAMPROW rows = row.data();
        jpeg_read_scanlines(&codec, &rows, 1);
    }
    jpeg_finish_decompress(&codec);
    jpeg_destroy_decompress(&codec);
    std::fclose(file);
}

void readAllBarely(const Pictures &pictures, int reduction)
{
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    for (int i = 0; i < std::max(1, QThread::idealThreadCount() - 1); ++i) {
        threads.emplace_back([&] {
            for (size_t picture = next++; picture < pictures.size(); picture = next++)
                readBarely(pictures[picture], reduction);
        });
    }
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
}

#pragma once

#include "bridge/enginedictionary.h"
#include "framework/testpictures.h"
#include "processing/processengine.h"

#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

/// A process engine with a picture whose colours tell places: red grows to the right, green
/// downwards, both as stored.
class Opened
{
public:
    explicit Opened(int orientationTag = 1, Juv::Size size = {1200, 800})
        : Opened(orientationTag, *TestPictures::gradient(size))
    {
    }
    Opened(int orientationTag, const Juv::PixelData &pixels) : path(folder.filePath("picture.tif"))
    {
        CeUtils::installDictionaryHooks(OTCEUtils::prepareEngineDictionary,
                                        OTCEUtils::compactPreset);
        Juv::ImageStatus status;
        Juv::SavePixelDataWithExifDeduceFormat(pixels, nullptr, path.toStdString(), {}, &status);
        TestPictures::writeTags(
            path, {{"Exif.Image.Orientation", QByteArray::number(orientationTag).constData()},
                   {"Exif.Image.Make", "Lumen"}});
        open();
    }

    static CJuvImageWrapperPtr load(const QString &path)
    {
        return CJuvImageWrapper::createFromFile(path, {}, CJuvImageWrapper::LoadKind::Full,
                                                Juv::FileFormat::kTiff);
    }

    /// Returns when the first previews have come.
    void open()
    {
        engine.resetBeforeOpen();
        engine.openImage(load(path), ApplicationMode::Standalone);
        settle();
    }
    bool settle()
    {
        return QTest::qWaitFor([this] { return !engine.isProcessingActive(); }, 30000);
    }
    /// The next corrected preview.
    CProcessedImagePixmap nextResult() { return next(&CProcessEngine::loResResultImageProcessed); }
    template <typename Signal>
    CProcessedImagePixmap next(Signal signal)
    {
        QSignalSpy spy(&engine, signal);
        return spy.wait() ? spy.first().first().value<CProcessedImagePixmap>()
                          : CProcessedImagePixmap();
    }

    /// Where in the stored picture a preview's pixel comes from, 0 to 1.
    static QPointF placeOf(const QImage &image, QPointF normalized)
    {
        const QColor color = image.pixelColor(int(normalized.x() * image.width()),
                                              int(normalized.y() * image.height()));
        return {(color.red() + 0.5) / 255, (color.green() + 0.5) / 255};
    }

    QTemporaryDir folder;
    QString path;
    CProcessEngine engine;
};

/// Whether two places are equal as far as colours tell.
inline bool isNear(QPointF a, QPointF b, double tolerance = 0.008)
{
    return std::abs(a.x() - b.x()) < tolerance && std::abs(a.y() - b.y()) < tolerance;
}

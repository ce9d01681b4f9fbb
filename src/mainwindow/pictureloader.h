#pragma once

#include "bridge/juvimagewrapper.h"

#include <QThreadPool>

#include <functional>

struct LoadedPicture
{
    CJuvImageWrapperPtr picture; ///< null when the file can't be opened
    QString reason;              ///< then a text for the user
};

/// Loads pictures in the background. Each request cancels the one before.
class PictureLoader : public QObject
{
    Q_OBJECT

public:
    PictureLoader();
    /// Waits for the threads, which have little left to do, unless they hang.
    ~PictureLoader() override;

    /// Calls `then` unless the picture is cancelled.
    void load(const QString &path, const std::function<void(const LoadedPicture &)> &then);
    void cancel();
    /// Within 0 and 1.
    double progress() const;

    /// The message for a file that can't be opened. Without a path it says that it is no picture.
    static QString refusalText(const QString &path);

signals:
    /// A picture is being read now, or no longer.
    void readingChanged(bool isReading);

private:
    std::unique_ptr<QThreadPool> m_threads = std::make_unique<QThreadPool>();
    std::shared_ptr<Juv::Progress> m_progress; // of the picture that is wanted; null without one
};

#pragma once

#include "framework/value.h"

#include <QObject>

/// All that another process needs to correct and write a picture by itself.
struct FileProcessCommand
{
    QString inputFileName;
    QString outputFileName;
    Juv::Dictionary dictionary; ///< what the engine is given
    int jpegQuality = 0;
    bool tiff8Bit = false;
    bool tiffCompression = false;
    QString cafFileName;          ///< the calibration module, empty for none
    QString originalExifFileName; ///< where the metadata comes from
};

/// The link to a process that saves pictures while the user goes on working.
class IBackgroundSaver : public QObject
{
    Q_OBJECT

public:
    /// Starts the process when needed; false when it can't be had.
    virtual bool startBackgroundServer() = 0;
    virtual void process(const FileProcessCommand &command) = 0;

signals:
    void processingFailed(const QString &inputFileName);
};

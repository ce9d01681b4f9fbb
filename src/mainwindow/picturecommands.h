#pragma once

#include "bridge/imageorientation.h"

#include <QObject>

class ICorrectionModuleHost;
class IProcessEngine;

/// What menu, tool bar and single keys do to the picture. Each command is one undo step.
class PictureCommands : public QObject
{
    Q_OBJECT

public:
    PictureCommands(IProcessEngine &engine, ICorrectionModuleHost &corrections, QObject *parent);

    void rotateOrMirror(ImageOrientation::Action action, bool isSideBySide);

public slots:
    /// Opens the crop tool, or applies it when it is open.
    void onCropTool();
    void onResetAll();

private:
    IProcessEngine &m_engine;
    ICorrectionModuleHost &m_corrections;
};

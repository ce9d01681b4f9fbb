#pragma once

#include "bridge/imageorientation.h"

#include <QObject>

class ICorrectionModuleHost;
class IProcessEngine;
class PicturePage;
class QAction;

/// What menu, tool bar and single keys do to the picture. Each command is one undo step.
class PictureCommands : public QObject
{
    Q_OBJECT

public:
    struct Actions
    {
        QAction *undo;
        QAction *redo;
        QAction *crop;
        QAction *rotateLeft;
        QAction *rotateRight;
        QAction *mirrorHorizontally;
        QAction *mirrorVertically;
    };

    PictureCommands(IProcessEngine &engine, ICorrectionModuleHost &corrections,
                    const PicturePage &page, const Actions &actions, QObject *parent);

public slots:
    void onResetAll();

private:
    void rotateOrMirror(ImageOrientation::Action action, const char *undoText);
    /// Opens the crop tool, or applies it when it is open.
    void onCropTool();

    IProcessEngine &m_engine;
    ICorrectionModuleHost &m_corrections;
    const PicturePage &m_page;
};

#pragma once

#include "bridge/imageorientation.h"
#include "windowcontext.h"

#include <QObject>

/// What menu, tool bar and single keys do to the picture. Each command is one undo step.
class PictureCommands : public QObject
{
    Q_OBJECT

public:
    explicit PictureCommands(const WindowContext &context);

public slots:
    /// Opens the crop tool, or applies it when it is open.
    void onCropTool();
    void onResetAll();
    void onApplyCorrectionByEnterKey();

private:
    void rotateOrMirror(ImageOrientation::Action action, const char *undoText);

    const WindowContext m_context;
};

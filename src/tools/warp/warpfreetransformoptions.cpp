#include "warpfreetransformoptions.h"

WarpFreeTransformOptions::WarpFreeTransformOptions(QWidget *anchor)
    : AbstractWarpGridOptionsWidget(
          anchor,
          {{ModeMove, "btnMove", ":/icons/warp/move.svg", ":/icons/warp/move.svg", {18, 18}},
           {ModeRotate,
            "btnRotate",
            ":/icons/warp/rotate.svg",
            ":/icons/warp/rotate-2.svg",
            {18, 18}},
           {ModeScale,
            "btnScale",
            ":/icons/warp/resize.svg",
            ":/icons/warp/resize-2.svg",
            {18, 18}}},
          "{25908B4E-A891-4A7D-B7DE-AB69E3950856}")
{
    setObjectName("WarpFreeTransformOptions");
    setEditMode(ModeMove);
    retranslate();
}

QString WarpFreeTransformOptions::modeText(EditMode mode) const
{
    switch (mode) {
    case ModeRotate:
        return tr("Rotate");
    case ModeScale:
        return tr("Scale");
    default:
        return tr("Move");
    }
}

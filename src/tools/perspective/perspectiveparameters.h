#pragma once

#include "toolpoints.h"

namespace Keystoning {

// The perspective correction as the engine has it

/// The sliders of the panel, by directions in the stored picture.
struct Sliders
{
    int upDown = 0;
    int leftRight = 0;
    int ratio = 0;
    int intensity = 100;

    static Sliders fromEngine(const IProcessEngine &engine);
    Juv::Dictionary toParameters() const;
};

/// Makes the lines of a tool, or those that the engine finds, a part of the correction, together
/// with more parameters. Automatic modes ignore the points. Returns whether anything changed.
bool applyLines(IProcessEngine &engine, Mode mode, const ToolPoints &points, Juv::Dictionary more);
bool removeLines(IProcessEngine &engine);

/// How the picture was shown when the lines were chosen, apart from mirroring and half turns.
ImageOrientation orientationOfLines(const IProcessEngine &engine);

} // namespace Keystoning

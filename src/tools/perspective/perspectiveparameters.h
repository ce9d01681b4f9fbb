#pragma once

#include "toolpoints.h"

namespace Keystoning {

// The perspective correction as the engine has it

/// Of the panel, by directions in the stored picture.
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
/// with more parameters. The points don't matter to automatic modes. Answers whether anything
/// changed.
bool applyLines(IProcessEngine &engine, Mode mode, const ToolPoints &points, Juv::Dictionary more);
bool removeLines(IProcessEngine &engine);

/// How the picture was shown when the lines were chosen, but for mirroring and half turns.
ImageOrientation orientationOfLines(const IProcessEngine &engine);

} // namespace Keystoning

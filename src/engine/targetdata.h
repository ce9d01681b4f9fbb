#pragma once

#include "agent.h"
#include "corrections.h"
#include "geometrysolver.h"
#include "renderer.h"
#include "sharedpicture.h"

namespace Juv {

struct Target::Data
{
    std::string name;
    CorrectionMode mode;
    Dictionary parameters;
    std::shared_ptr<const SharedPicture> picture;

    // What follows from the parameters, worked out when first needed.
    bool isPrepared = false;
    Corrections corrections;
    std::vector<double> lensCoefficients;
    std::shared_ptr<const WarpMap> warp;
    SolvedGeometry solved;

    std::shared_ptr<const TileImage> output;

    bool prepare();
    RenderJob renderJob(unsigned int scale) const;
    bool renderOutput(unsigned int scale, Progress *progress);
};

} // namespace Juv

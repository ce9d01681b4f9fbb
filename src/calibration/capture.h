#pragma once

#include "framework/metadata.h"

#include <QString>

/// What the metadata of a picture tells about the camera and its lens.
struct Capture
{
    QString maker;
    QString camera;
    QString lens;             ///< empty for many cameras that can't change it
    double focalLength = 0.0; ///< millimetres, 0 when unknown

    static Capture of(const Juv::Metadata &metadata);
};

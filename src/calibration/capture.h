#pragma once

#include <QString>

#include <optional>

class CJuvImageWrapper;

/// What a picture says about the camera, its lens, and what the camera did to the picture.
struct Capture
{
    QString maker = {};
    QString camera = {};
    QString lens = {};        ///< empty for many cameras that can't change it
    double focalLength = 0.0; ///< millimetres, 0 when unknown
    QString numberedLens = {}; ///< by the lens's number in the maker's notes
    bool isLensNumberUnique = false;

    double focalLength35mm = 0.0; ///< that would show the same on film, rounded; 0 when unknown
    double digitalZoom = 1.0;

    double aspectRatio = 0.0; ///< longer by shorter side of the picture, 0 when unknown
    int year = 0;             ///< 0 when unknown
    /// Else it was developed from a raw file, or nobody knows what came before.
    bool isJpegOfCamera = false;
    /// Whether the distortion was corrected, if the maker's notes say so.
    std::optional<bool> notedCorrection = {};

    static Capture of(const CJuvImageWrapper &picture);
};

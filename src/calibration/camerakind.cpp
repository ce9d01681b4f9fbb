#include "camerakind.h"

#include "capture.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <iterator>
#include <string_view>

namespace {

constexpr std::string_view kMicroFourThirds = "Micro 4/3 System";

// Their lenses are made with the camera's correction in mind, and most users leave it on.
constexpr std::string_view kMirrorlessMounts[] = {
    "Canon EF-M", "Canon RF", "Fujifilm G", "Fujifilm X", "Leica L",         "LeicaQ2",
    "Nikon CX",   "Nikon Z",  "Pentax Q",   "Samsung NX", "Samsung NX mini", "Sony E",
};

constexpr int kFirstYear = 2008; // of cameras that straighten

// Film had 3:2, and so have sensors of its size, of APS-C and of 1 inch. All others have 4:3.
double sensorRatio(double cropFactor)
{
    const bool isLikeFilm = cropFactor > 0.9 && cropFactor < 1.8;
    const bool isOneInch = cropFactor > 2.6 && cropFactor < 2.8;
    return isLikeFilm || isOneInch ? 3.0 / 2 : 4.0 / 3;
}

} // namespace

// Such mounts begin with a small letter.
bool hasFixedLens(const char *mount)
{
    return mount && std::islower(static_cast<unsigned char>(mount[0]));
}

bool isStraightenedByCamera(const Capture &capture, const char *mount)
{
    if (!capture.isJpegOfCamera || !mount)
        return false;
    // These always do it, whatever the notes say about the user's choice.
    const bool isAlwaysOn = hasFixedLens(mount) || mount == kMicroFourThirds;
    if (!isAlwaysOn && capture.notedCorrection)
        return *capture.notedCorrection;
    if (capture.year > 0 && capture.year < kFirstYear)
        return false;
    return isAlwaysOn || std::ranges::find(kMirrorlessMounts, mount) != std::end(kMirrorlessMounts);
}

double shownCropFactor(const Capture &capture, const char *mount, double sensorCropFactor)
{
    // A raw file has what the digital zoom leaves out.
    const double zoomed = sensorCropFactor * (capture.isJpegOfCamera ? capture.digitalZoom : 1.0);
    if (hasFixedLens(mount) || capture.focalLength <= 0)
        return zoomed;
    constexpr double kRounding = 1.15;
    double margin = capture.focalLength35mm / capture.focalLength / sensorCropFactor;
    if (margin > kRounding) // some cameras count the zoom in
        margin /= capture.digitalZoom;
    return margin > kRounding ? margin * zoomed : zoomed;
}

double shareOfSensorDiagonal(double aspectRatio, double cropFactor)
{
    if (aspectRatio <= 0)
        return 1.0;
    // Either the sensor's whole width is used or its whole height.
    const double sensor = sensorRatio(cropFactor);
    const double height = std::min(1.0, sensor / aspectRatio);
    return height * std::hypot(aspectRatio, 1) / std::hypot(sensor, 1);
}

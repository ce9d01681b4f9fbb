#pragma once

struct Capture;

// What kinds of cameras do to their pictures, by the names that the lens collection gives mounts.

bool hasFixedLens(const char *mount);

/// Whether the lines that the lens has bent are straight again in the picture. False in doubt.
bool isStraightenedByCamera(const Capture &capture, const char *mount);

/// The crop factor of the part of the sensor that the picture shows. Cameras leave out a margin for
/// lenses made for smaller sensors, or when the user wants it, and for a digital zoom.
double shownCropFactor(const Capture &capture, const char *mount, double sensorCropFactor);

/// How much of the sensor's diagonal a picture has that is as large as its shape allows. Sensors
/// are known by their crop factor. 1 for an unknown shape.
double shareOfSensorDiagonal(double aspectRatio, double cropFactor);

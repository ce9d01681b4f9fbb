#pragma once

struct Capture;

// What cameras do to their pictures, judged by the name of their mount in the lens collection.

bool hasFixedLens(const char *mount);

/// Whether the lines that the lens has bent are straight again in the picture. False in doubt.
bool isStraightenedByCamera(const Capture &capture, const char *mount);

/// The crop factor of the part of the sensor that the picture shows. Cameras leave out a margin for
/// lenses made for smaller sensors, or when the user wants it, and for a digital zoom.
double shownCropFactor(const Capture &capture, const char *mount, double sensorCropFactor);

/// The largest part of the sensor's diagonal that a picture of this shape can cover. The crop
/// factor stands for the sensor. 1 for an unknown shape.
double shareOfSensorDiagonal(double aspectRatio, double cropFactor);

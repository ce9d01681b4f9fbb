#pragma once

#include <QString>

class CFileItem;

// How the browser shows what it knows about a picture. Texts of unknown values are empty.

/// "JPG", "TIFF", "RAW", or "RAW+JPG" for a stack.
QString fileTypeLabel(const CFileItem &item);
QString isoText(int isoLevel);
QString apertureText(double aperture);
QString exposureTimeText(double seconds);

#pragma once

#include <QStringList>

/// The raw files beside a picture that it may have been developed from.
QStringList getPossibleOriginalImagesForImage(const QString &picturePath);

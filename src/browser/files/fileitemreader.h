#pragma once

#include "fileitem.h"

/// Reads what the browser shows of a picture, but no pixels. Null when the file is hidden, can't be
/// read, or has none of the accepted formats. Slow: not for the interface's thread.
CFileItemPtr readFileItem(const QFileInfo &file, const QList<Juv::FileFormat> &acceptedFormats);

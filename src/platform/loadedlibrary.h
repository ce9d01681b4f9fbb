#pragma once

#include <QString>

/// The file of a shared library that this process has loaded, by its name without "lib" and
/// suffix; empty when it hasn't.
QString loadedLibraryPath(const QString &name);

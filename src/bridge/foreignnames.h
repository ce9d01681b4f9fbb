#pragma once

#include <QString>

/// Explains to the user that a file can't be opened because its name isn't UTF-8, which Qt loses.
/// Empty for all other names.
QString foreignNameText(const QString &path);

#pragma once

#include <QString>

/// Tells the user why a file can't be opened whose name isn't UTF-8: Qt has lost it. Empty for all
/// other names.
QString foreignNameText(const QString &path);

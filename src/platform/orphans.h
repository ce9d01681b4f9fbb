#pragma once

#include <QString>

/// Asks the user's running copies of a helper program to end when the program that started them has
/// gone. Helpers lie in the same folder as what starts them.
void endOrphanedProcesses(const QString &helperPath);

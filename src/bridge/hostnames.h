#pragma once

#include <QString>

// Tests by which installed host applications are told apart: is the candidate what the name means?

bool startsWithName(const QString &candidate, const QString &name);
/// Leaves the " Elements" editions out.
bool startsWithNameNotElements(const QString &candidate, const QString &name);
/// The name itself, or followed by " CC".
bool equalsNameOrCC(const QString &candidate, const QString &name);

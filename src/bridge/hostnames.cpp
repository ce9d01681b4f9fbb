#include "hostnames.h"

bool startsWithName(const QString &candidate, const QString &name)
{
    return candidate.startsWith(name);
}

bool startsWithNameNotElements(const QString &candidate, const QString &name)
{
    return startsWithName(candidate, name) && !candidate.contains(" Elements");
}

bool equalsNameOrCC(const QString &candidate, const QString &name)
{
    return candidate == name || candidate == name + " CC";
}

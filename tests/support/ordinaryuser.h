#pragma once

#include <unistd.h>

/// Root may read and write everywhere; somebody else may not.
class OrdinaryUser
{
public:
    OrdinaryUser() { [[maybe_unused]] const int result = geteuid() == 0 ? seteuid(65534) : 0; }
    ~OrdinaryUser() { [[maybe_unused]] const int result = seteuid(getuid()); }
};

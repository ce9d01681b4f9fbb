#include "useraction.h"

#include <algorithm>
#include <iterator>

namespace {

// In the order of `UserAction`
const QString kWords[] = {
    "ModuleActivate",        "ModuleDeactivate", "ModuleReset",      "SpecificCorrectionActivated",
    "CorrectionApplyed",     "CorrectionReset",  "CorrectionCancel", "AdditionalControlTouched",
    "resetAndCloseAllTools", "resetAll",
};

} // namespace

QString toString(UserAction action)
{
    return kWords[int(action)];
}

std::optional<UserAction> userActionFromString(const QString &word)
{
    const auto found = std::find(std::begin(kWords), std::end(kWords), word);
    if (found == std::end(kWords))
        return {};
    return UserAction(found - std::begin(kWords));
}

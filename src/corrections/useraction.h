#pragma once

#include <QString>

#include <optional>

/// What the user can do with a correction module.
enum class UserAction {
    ModuleActivate,
    ModuleDeactivate,
    ModuleReset,
    SpecificCorrectionActivated, ///< the argument names the tool
    CorrectionApplyed,
    CorrectionReset,
    CorrectionCancel,
    AdditionalControlTouched, ///< the argument says which, mostly by its engine parameter
    // For all modules at once, with "Empty_Correction_ID" in place of a module
    ResetAndCloseAllTools,
    ResetAll,
};

/// The word for it in the rules and in the log.
QString toString(UserAction action);
/// None for an unknown word.
std::optional<UserAction> userActionFromString(const QString &word);

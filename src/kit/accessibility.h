#pragma once

namespace JUV_NAMESPACE {

/// Gives screen readers and voice control what people see, where Qt 6.4 wouldn't, or would even
/// freeze or crash for them.
void setUpAccessibility();

} // namespace JUV_NAMESPACE

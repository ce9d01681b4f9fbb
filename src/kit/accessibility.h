#pragma once

class QAccessibleInterface;

namespace JUV_NAMESPACE {

/// A widget that has an interface of its own for screen readers and voice control.
class AccessProvider
{
public:
    virtual QAccessibleInterface *createAccess() = 0;

protected:
    ~AccessProvider() = default;
};

/// Lets screen readers and voice control work where Qt 6.4 doesn't support them, or would even
/// freeze or crash.
void setUpAccessibility();

} // namespace JUV_NAMESPACE

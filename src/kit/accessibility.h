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

/// Gives screen readers and voice control what people see, where Qt 6.4 wouldn't, or would even
/// freeze or crash for them.
void setUpAccessibility();

} // namespace JUV_NAMESPACE

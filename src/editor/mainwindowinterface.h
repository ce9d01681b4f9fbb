#pragma once

#include <QList>

class IViewInterface;

/// What views and tools need from the window that holds them.
class IMainWindowInterface
{
public:
    virtual ~IMainWindowInterface() = default;

    /// All views, visible or not, in their fixed order.
    virtual QList<IViewInterface *> imageViews() const = 0;
};

#pragma once

/// An item with which the user works on the picture.
class ISceneItemInterface
{
public:
    virtual ~ISceneItemInterface() = default;

    /// Whether pressing it counts as pointing at its own position.
    virtual bool reportsScenePointOnPress() const { return false; }
    /// Whether it is used like a slider or button, so that clicks on it are nothing else.
    virtual bool claimsPointInView() const { return false; }
};

#pragma once

#include <QGraphicsScene>

/// A scene that shows the picture, in pixels of its full size.
class ISceneInterface : public QGraphicsScene
{
public:
    using QGraphicsScene::QGraphicsScene;

    /// Whether there is no picture to see.
    virtual bool isSceneEmpty() const = 0;
    /// Whether it shows the picture before the corrections.
    virtual bool isInitialScene() const = 0;
};

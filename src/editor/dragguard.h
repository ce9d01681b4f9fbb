#pragma once

#include <QCursor>
#include <QObject>

class QGraphicsItem;

/// While it lives, the user drags something over the picture: keyboard shortcuts wait, and the
/// mouse has this cursor everywhere.
class DragGuard : public QObject
{
    Q_OBJECT

public:
    explicit DragGuard(const QCursor &cursor);
    ~DragGuard() override;

signals:
    /// Another window took over, so that no release of the mouse will come.
    void interrupted();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
};

/// Ends an item's hold on the mouse, if it has one. The item then gets `QEvent::UngrabMouse`.
void letGoOfMouse(QGraphicsItem &item);

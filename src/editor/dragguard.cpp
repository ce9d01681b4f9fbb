#include "dragguard.h"

#include <QApplication>
#include <QGraphicsItem>
#include <QGraphicsScene>
#include <QKeyEvent>

DragGuard::DragGuard(const QCursor &cursor)
{
    QApplication::setOverrideCursor(cursor);
    qApp->installEventFilter(this);
}

DragGuard::~DragGuard()
{
    QApplication::restoreOverrideCursor();
}

bool DragGuard::eventFilter(QObject *, QEvent *event)
{
    switch (event->type()) {
    case QEvent::WindowDeactivate:
        emit interrupted();
        return false;
    case QEvent::ShortcutOverride:
        event->accept(); // the key is then no shortcut
        return true;
    case QEvent::KeyPress: {
        const int key = static_cast<QKeyEvent *>(event)->key();
        return key == Qt::Key_Tab || key == Qt::Key_Backtab;
    }
    default:
        return false;
    }
}

void letGoOfMouse(QGraphicsItem &item)
{
    if (item.scene() && item.scene()->mouseGrabberItem() == &item)
        item.ungrabMouse();
}

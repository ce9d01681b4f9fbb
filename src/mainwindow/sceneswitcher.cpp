#include "sceneswitcher.h"

#include "editor/beforeafterview.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QShortcutEvent>

CBeforeVsAfterSceneSwitcher::CBeforeVsAfterSceneSwitcher(const QKeySequence &shortcut,
                                                         std::function<CBeforeAfterView *()> view,
                                                         QObject *parent)
    : QObject(parent), m_shortcut(shortcut), m_view(std::move(view))
{
}

void CBeforeVsAfterSceneSwitcher::switchScene(bool bToBefore)
{
    if (bToBefore == m_showsBefore)
        return;
    m_showsBefore = bToBefore;
    if (CBeforeAfterView *view = m_view()) {
        if (bToBefore)
            view->switchToOtherScene({view->width() / 2, view->height() / 2});
        else
            view->switchToThisScene();
    }
    if (bToBefore)
        QCoreApplication::instance()->installEventFilter(this);
    else
        QCoreApplication::instance()->removeEventFilter(this);
    emit sceneChanged(bToBefore);
}

// Whatever the user does next on the keyboard brings the corrected picture back.
bool CBeforeVsAfterSceneSwitcher::eventFilter(QObject *watched, QEvent *event)
{
    const auto isNew = [event] { return !static_cast<QKeyEvent *>(event)->isAutoRepeat(); };
    switch (event->type()) {
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
        if (isNew())
            switchFromBeforeToAfter();
        break;
    case QEvent::Shortcut:
        if (static_cast<QShortcutEvent *>(event)->key() != m_shortcut)
            switchFromBeforeToAfter();
        break;
    default:
        break;
    }
    return QObject::eventFilter(watched, event);
}

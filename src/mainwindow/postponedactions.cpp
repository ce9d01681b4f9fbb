#include "postponedactions.h"

#include "utils/excludeuserinput.h"

#include <QApplication>
#include <QEvent>
#include <QWidget>

#include <utility>

PostponedActions::Busy::~Busy()
{
    --m_actions.m_busy;
    m_actions.run();
}

PostponedActions::PostponedActions(QWidget &window)
{
    window.installEventFilter(this);
}

bool PostponedActions::isFree() const
{
    return m_busy == 0 && !QApplication::activeModalWidget() && !isInputExcluded();
}

void PostponedActions::postpone(Action &place, Action action)
{
    place = std::move(action);
    if (isInputExcluded())
        run();
}

void PostponedActions::run()
{
    whenInputReturns(this, [this] {
        if (m_request && isFree())
            std::exchange(m_request, {})();
        if (m_message && isFree())
            std::exchange(m_message, {})();
        emit wasRun();
    });
}

bool PostponedActions::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::WindowUnblocked) // a dialog was closed
        run();
    return QObject::eventFilter(watched, event);
}

#include "excludeuserinput.h"

#include "singleshottimer.h"

#include <QApplication>
#include <QEvent>
#include <QThread>
#include <QWidget>

#include <utility>

namespace {

/// All belong to the thread of the user interface.
struct ExcludedInput
{
    struct Call
    {
        QPointer<QObject> context;
        std::function<void()> function;
    };
    int filters = 0;
    QList<Call> calls;
};
ExcludedInput s_excluded;

// Moves and the wheel pass: hover effects may go on.
bool isUserInput(QEvent::Type type)
{
    switch (type) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
    case QEvent::FocusIn:
    case QEvent::FocusOut:
    case QEvent::Enter:
    case QEvent::Close:
    case QEvent::ShortcutOverride:
    case QEvent::DragEnter:
    case QEvent::DragMove:
    case QEvent::DragLeave:
    case QEvent::Drop:
    case QEvent::Shortcut:
    case QEvent::GraphicsSceneMouseMove:
    case QEvent::GraphicsSceneMousePress:
    case QEvent::GraphicsSceneMouseRelease:
    case QEvent::GraphicsSceneMouseDoubleClick:
    case QEvent::GraphicsSceneContextMenu:
    case QEvent::GraphicsSceneDragEnter:
    case QEvent::GraphicsSceneDragMove:
    case QEvent::GraphicsSceneDragLeave:
    case QEvent::GraphicsSceneDrop:
    case QEvent::NonClientAreaMouseButtonPress:
    case QEvent::NonClientAreaMouseButtonRelease:
    case QEvent::NonClientAreaMouseButtonDblClick:
        return true;
    default:
        return false;
    }
}

const QObject *openDialog()
{
    return qobject_cast<QApplication *>(qApp) ? QApplication::activeModalWidget() : nullptr;
}

} // namespace

CExcludeUserInpuEventsFilter::CExcludeUserInpuEventsFilter(QObject *watched)
    : m_dialogBefore(openDialog())
{
    if (!watched)
        return;
    if (watched->thread() == thread()) {
        setParent(watched);
        watched->installEventFilter(this);
        m_excludesAll = watched == QCoreApplication::instance();
        s_excluded.filters += m_excludesAll;
    } else if (watched != QCoreApplication::instance()) {
        qWarning("Logic error: can't install event filter in different thread");
    }
}

CExcludeUserInpuEventsFilter::~CExcludeUserInpuEventsFilter()
{
    if (!m_excludesAll || --s_excluded.filters > 0)
        return;
    for (const ExcludedInput::Call &call : std::exchange(s_excluded.calls, {})) {
        if (call.context)
            whenInputReturns(call.context, call.function);
    }
}

bool CExcludeUserInpuEventsFilter::eventFilter(QObject *watched, QEvent *event)
{
    const auto isForNewDialog = [this] {
        const QObject *const dialog = openDialog();
        return dialog && dialog != m_dialogBefore;
    };
    if (!isUserInput(event->type()) || isForNewDialog())
        return QObject::eventFilter(watched, event);
    event->ignore();
    return true;
}

bool isInputExcluded()
{
    return s_excluded.filters > 0;
}

void whenInputReturns(QObject *context, std::function<void()> function)
{
    if (isInputExcluded()) {
        s_excluded.calls.append({context, std::move(function)});
        return;
    }
    // By then, the next wait may have begun.
    const auto call = [context, function] {
        if (isInputExcluded())
            whenInputReturns(context, function);
        else
            function();
    };
    QMetaObject::invokeMethod(context, call, Qt::QueuedConnection);
}

CExcludeUserInpuEventLoop::CExcludeUserInpuEventLoop(QObject *watched, QObject *parent)
    : QObject(parent), m_watched(watched)
{
}

bool CExcludeUserInpuEventLoop::isRunning() const
{
    return m_loop.isRunning();
}

int CExcludeUserInpuEventLoop::exec(int nQuitTimeout)
{
    if (isRunning())
        return -1;
    SingleshotTimer timeout;
    connect(&timeout, &QTimer::timeout, this, &CExcludeUserInpuEventLoop::quit);
    if (nQuitTimeout != 0)
        timeout.start(nQuitTimeout);
    // The watched object owns the filter and may go while the loop runs.
    const QPointer filter(new CExcludeUserInpuEventsFilter(m_watched));
    m_loop.wakeUp(); // else events that were posted before may have to wait for new ones
    const int result = m_loop.exec(QEventLoop::ExcludeUserInputEvents);
    delete filter;
    return result;
}

void CExcludeUserInpuEventLoop::quit()
{
    exit(0);
}

void CExcludeUserInpuEventLoop::failedQuit()
{
    exit(1);
}

void CExcludeUserInpuEventLoop::exit(int returnCode)
{
    m_loop.exit(returnCode);
}

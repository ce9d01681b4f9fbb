#pragma once

#include <QCoreApplication>
#include <QEventLoop>
#include <QObject>
#include <QPointer>

#include <functional>

/// Drops the user's input to an object for as long as the filter lives.
///
/// Installed on the application it drops all input of the program. An object of another thread is
/// left alone. A modal dialog that opens meanwhile can be answered: its caller waits for that.
class CExcludeUserInpuEventsFilter : public QObject
{
    Q_OBJECT

public:
    explicit CExcludeUserInpuEventsFilter(QObject *watched);
    ~CExcludeUserInpuEventsFilter() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    const QObject *const m_dialogBefore;
    bool m_excludesAll = false; // of the program
};

/// Whether the program drops all input: some code waits, and what it works with must not change.
bool isInputExcluded();
/// Calls the function from the event loop once the program takes input again, unless the context
/// has gone by then.
void whenInputReturns(QObject *context, std::function<void()> function);

/// An event loop during which the user can't act.
class CExcludeUserInpuEventLoop : public QObject
{
    Q_OBJECT

public:
    explicit CExcludeUserInpuEventLoop(QObject *watched = QCoreApplication::instance(),
                                       QObject *parent = nullptr);

    bool isRunning() const;

public slots:
    /// Returns 0 after `quit` or the time-out (in milliseconds, 0 for none), 1 after `failedQuit`,
    /// and -1 at once if the loop is already running.
    int exec(int nQuitTimeout = 0);
    void quit();
    void failedQuit();
    void exit(int returnCode = 0);

private:
    QPointer<QObject> m_watched;
    QEventLoop m_loop;
};

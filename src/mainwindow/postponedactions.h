#pragma once

#include <QObject>

#include <functional>

class QWidget;

/// Keeps actions that can't begin yet: a dialog is open, the program takes no input, or another
/// action isn't finished.
///
/// One request and one message can wait. A newer one replaces the older one.
class PostponedActions : public QObject
{
    Q_OBJECT

public:
    using Action = std::function<void()>;

    /// While one exists, no action may begin.
    class Busy
    {
    public:
        explicit Busy(PostponedActions &actions) : m_actions(actions) { ++m_actions.m_busy; }
        ~Busy();
        Busy(const Busy &) = delete;
        Busy &operator=(const Busy &) = delete;

    private:
        PostponedActions &m_actions;
    };

    explicit PostponedActions(QWidget &window);

    /// Whether an action may begin now.
    bool isFree() const;
    void postponeRequest(Action request) { postpone(m_request, std::move(request)); }
    bool hasRequest() const { return bool(m_request); }
    void postponeMessage(Action message) { postpone(m_message, std::move(message)); }
    void dropMessage() { m_message = {}; }

public slots:
    /// Runs what may begin, from the event loop and once input is allowed.
    void run();

signals:
    void wasRun();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void postpone(Action &place, Action action);

    int m_busy = 0;
    Action m_request;
    Action m_message;
};
